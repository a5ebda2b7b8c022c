/*
 * Drives the controls as a player would, with fed key presses and pointer events, and checks the
 * callbacks and the cooldown mask. MakeSlot builds the objects that a slot expects around it.
 * Cooldowns depend on the static ServerClock, and keys are read when a frame runs, so tests set
 * the state first, then run a frame and compare. Several cases change or remove a control in the
 * middle of an action, which must neither leave it stuck nor trigger it twice.
 */
using Engine.Input;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using KX.Core;
using Velmora.Panel;

namespace Client.Tests.UI;

/// <summary>Controls that are visible during the game: the joystick and the quick slots.</summary>
public sealed class HudTests : IDisposable
{
    private readonly TemporaryGame game = new();

    public void Dispose()
    {
        // Two of the joystick cases end with W still held, which would otherwise carry over into
        // the next test.
        InputFeed.Reset();
        game.Dispose();
    }

    [Theory]
    [InlineData("off")]
    [InlineData("deaf")]
    [InlineData("released")]
    public void Keyboard_movement_ends_when_the_key_is_released_or_the_virtual_joystick_is_disabled_or_ignores_keys(string end)
    {
        var stick = new GameObject("stick", typeof(RectTransform)).AddComponent<JoyStick>();
        // Null means that nothing was reported yet, so the first check can't pass without a call.
        Vector2? told = null;
        stick.actionNavigateChange = (right, ahead) => told = new Vector2(right, ahead);
        InputFeed.Press(Key.W);
        GameLoop.RunFrame(0.02);
        Assert.Equal(Vector2.UnitY, told);
        if (end == "off") stick.GameObject.SetActive(false);
        else if (end == "deaf") stick.ignoreProcessKey = true;
        else InputFeed.Release(Key.W);
        GameLoop.RunFrame(0.02);
        // The last reported direction would stay in force, so the stick has to report zero itself,
        // even when it is inactive.
        Assert.Equal(Vector2.Zero, told);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Skill_slot_shows_the_remaining_cooldown_even_if_its_end_is_set_before_its_duration(bool isChange)
    {
        var slot = MakeSlot<SkillSlot>();
        // With 50 of 100 seconds left, the mask is half full. The end is set while the duration is
        // still unknown, so the slot has to keep it until the duration follows.
        double end = ServerClock.Now + 50;
        slot.SetSlotInfo(1, true, false);
        if (isChange)
        {
            slot.SetEvolutionSkillNt(end);
            slot.SetEvolutionSkillCdInfo(100, true);
        }
        else
        {
            slot.SetSkillNt(end);
            slot.SetSkillCdInfo(100, true);
        }

        GameLoop.RunFrame(0.05);
        Assert.Equal(0.5f, slot.Transform.Find("Mask")!.GetComponent<Image>()!.FillAmount, 0.05f);
    }

    [Theory]
    [InlineData("let go", 1)]
    [InlineData("off", 0)]
    [InlineData("gone", 0)]
    [InlineData("changed", 0)]
    public void Aimed_skill_is_cast_on_release_unless_its_slot_was_disabled_or_got_a_skill_that_is_cast_on_press(string end, int casts)
    {
        var slot = MakeSlot<SkillSlot>();
        int cast = 0;
        slot.SetSlotInfo(1, true, useSkillInRelease: true);
        slot.actionUseSkill = () => cast++;
        UIEvents.Send(slot.GameObject, EventKind.PointerDown, new PointerEvent());
        if (end == "off") slot.GameObject.SetActive(false);
        else if (end == "gone") EngineObject.DestroyNow(slot.GameObject);
        else if (end == "changed") slot.SetSlotInfo(1, true, useSkillInRelease: false);
        // The disabled and destroyed slots get no release, so a cast counted for them could only
        // come from the disabling or destruction itself. The changed slot does get one and must
        // ignore it.
        if (end is "let go" or "changed") UIEvents.Send(slot.GameObject, EventKind.PointerUp, new PointerEvent());
        Assert.Equal(casts, cast);

        // The next aimed skill can be held.
        var next = MakeSlot<SkillSlot>();
        next.SetSlotInfo(2, true, useSkillInRelease: true);
        next.actionUseSkill = () => cast++;
        UIEvents.Send(next.GameObject, EventKind.PointerDown, new PointerEvent());
        UIEvents.Send(next.GameObject, EventKind.PointerUp, new PointerEvent());
        // Both slots share the counter, so this also shows that the first one hasn't cast
        // belatedly.
        Assert.Equal(casts + 1, cast);
    }

    [Fact]
    public void Cooldowns_that_a_skill_slots_callbacks_start_are_kept()
    {
        var slot = MakeSlot<SkillSlot>();
        // Without casting on release, the press alone runs both the skill and its press effect.
        slot.SetSlotInfo(1, true, useSkillInRelease: false);
        slot.SetSkillCdInfo(10, true);
        var (mask, ends, presses) = (slot.Transform.Find("Mask")!.GetComponent<Image>()!, 0, 0);

        // The skill starts its cooldown when it is cast.
        slot.actionUseSkill = () => slot.SetSkillNt(ServerClock.Now + 5);
        slot.actionPressFx = () => presses++;
        UIEvents.Send(slot.GameObject, EventKind.PointerDown, new PointerEvent());
        Assert.Equal(1, presses);

        slot.actionCDReset = () => slot.SetSkillNt(ServerClock.Now + 5);
        slot.SetSkillNt(0);
        // Setting the end to 0 calls actionCDReset, which starts 5 of 10 seconds again. The mask
        // must show this at once, so the reset must not clear it after the callback.
        Assert.Equal(0.5f, mask.FillAmount, 0.05f);

        // The end of the cooldown starts an evolved skill, whose own end doesn't count as one.
        slot.actionCDEnd = () =>
        {
            ends++;
            slot.SetEvolutionSkillCdInfo(10, true);
            slot.SetEvolutionSkillNt(ServerClock.Now + 10);
        };
        // Each round moves the clock by 10 seconds. The first ends the normal cooldown, and its
        // callback starts a full evolved one, hence 1. The second ends that one, and the third
        // shows that the mask stays empty.
        foreach (double left in (double[])[1, 0, 0])
        {
            ServerClock.Now += 10;
            GameLoop.RunFrame(0.05);
            Assert.Equal(left, mask.FillAmount, 0.05f);
        }

        // A second call would have started the evolved cooldown again and filled the mask.
        Assert.Equal(1, ends);
    }

    [Fact]
    public void A_click_on_a_slot_with_a_touch_area_casts_its_skill_unless_the_slot_is_blocked()
    {
        var slot = MakeSlot<TouchPan>().GameObject.AddComponent<SkillSlot>();
        int cast = 0;
        slot.actionUseSkill = () => cast++;
        // The blocked click comes first, so the total of 1 after the second click also shows that
        // it wasn't saved up.
        foreach (bool ban in (ReadOnlySpan<bool>)[true, false])
        {
            slot.ban = ban;
            UIEvents.Send(slot.GameObject, EventKind.PointerClick, new PointerEvent());
            Assert.Equal(ban ? 0 : 1, cast);
        }
    }

    [Fact]
    public void Copy_of_an_item_slot_has_an_enabled_button_even_if_the_original_is_on_cooldown()
    {
        var slot = MakeSlot<ItemSlot>();
        slot.enableCD = true;
        slot.InitItemInfo(1, 2, true);
        using var lua = new Scripting.LuaState();
        // The times are in milliseconds: the cooldown ends in 5 seconds and lasts 10. The table is
        // released before its Lua state, because using declarations are disposed in reverse order.
        using var wait = (Scripting.LuaTable)lua.DoString($"return {{ groupId = 1, groupNt = {(long)(ServerClock.Now * 1000) + 5000}, groupCD = 10000 }}")![0]!;
        slot.UpdateNtAndCD(wait);
        Assert.False(slot.GetComponent<UIButton>()!.Interactable);
        // The copy is made while the original's button is disabled, so that state must not be
        // carried over.
        Assert.True(GameObject.Instantiate(slot).GetComponent<UIButton>()!.Interactable);
    }

    private static T MakeSlot<T>() where T : View
    {
        var slot = new GameObject("slot", typeof(RectTransform), typeof(UIButton));
        var mask = new GameObject("Mask", typeof(RectTransform), typeof(Image));
        mask.GetComponent<Image>()!.Type = ImageType.Filled;
        mask.Transform.SetParent(slot.Transform);
        // The view is added last, so that the button and the child named Mask already exist when
        // it starts. The image has to be of the filled type for its fill amount to be visible.
        return slot.AddComponent<T>();
    }
}
