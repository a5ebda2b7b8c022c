/*
 * Exercises EffectView and ScreenEffectView with pooled templates made in code, covering
 * placement, delays, stopping, reuse and priorities. The constructor builds a small scene of root,
 * hand, blade and camera with known coordinates and hands the view lookups for them; Play and
 * Table turn Lua fields into an effect request. Time passes only through Run, in steps of 0.1
 * seconds. The last test makes random nested calls and compares its own record of running effects
 * with the pool's counts.
 */
using Addons.Pooling;
using Engine.Rendering;
using KX;
using KX.Core;
using KX.Entites;
using KX.Game;
using KX.Manager;
using Scripting;

namespace Client.Tests.Characters;

public sealed class EffectTests : IDisposable
{
    private readonly TemporaryGame game = new();

    /// <summary>The entity's transform: at (10, 0, 0), facing +x, with a scale of 2. The hand is 1 above it.</summary>
    private readonly Transform root = Part("agent", null, new Vector3(10, 0, 0));
    private readonly Transform hand, blade;
    private readonly EffectView view = new GameObject("entity").AddComponent<EffectView>();

    /// <summary>
    /// Root is turned and scaled before hand and blade are attached, so these keep the world
    /// positions given here. The lookups return null for other bones or equipment, and a closing
    /// delay of 0 lets a stopped glow return to its pool at once.
    /// </summary>
    public EffectTests()
    {
        game.Add<LuaResManager>();
        game.Add<LuaManager>();
        game.Add<SpawnPool>();
        game.Add<ResourcesManager>();
        LuaResManager.SignLuaScriptAsInited();
        (root.EulerAngles, root.LocalScale) = (new Vector3(0, 90, 0), new Vector3(2));
        hand = Part("hand", root, new Vector3(10, 1, 0));
        blade = Part("blade", root, new Vector3(10, 2, 0));
        WorldCamera.Current = Part("camera", null, new Vector3(0, 5, 0)).GameObject.AddComponent<Camera>();
        view.InitEffect(root, null, bone => bone == "hand" ? hand : null, (equip, bone) => (equip, bone) == (3, "Hp_Effect_Hang_Top") ? blade : null);

        var template = new GameObject("glow");
        template.AddComponent<DelayCloseEffect>().delayCloseTime = 0;
        AppFacade.spawnPool.CreatePool("effect/prefabs/glow.prefab", template);
    }

    public void Dispose()
    {
        // The current camera is static and would otherwise outlive the scene it belongs to.
        WorldCamera.Current = null;
        game.Dispose();
    }

    /// <summary>The expected positions: at the start, and after the entity has moved by 1 along x, turned to +z and raised its hand by 1.</summary>
    [Theory]
    [InlineData("mountType = 0, position = { 0, 0, 1 }", "12 0 0", "12 0 0")]
    [InlineData("mountType = 0, position = { 3, 0, 1 }, keepWorldPos = true", "3 0 1", "3 0 1")]
    [InlineData("mountType = 1, bone = 'hand', position = { 0, 0, 1 }", "10 1 1", "10 2 0")]
    [InlineData("mountType = 1, bone = 'hand', useHitBone = true", "10 0 0", "11 0 0")]
    [InlineData("mountType = 2, position = { 0, 0, 1 }", "12 0 0", "13 0 0")]
    [InlineData("mountType = 3, bone = 'hand'", "10 1 0", "11 1 0")]
    [InlineData("mountType = 4", "10 0 0", "10 0 0")]
    [InlineData("mountType = 4, position = { 7, 0, 7 }", "7 0 7", "7 0 7")]
    [InlineData("mountType = 5, position = { 0, 0, 2 }", "0 5 2", "0 5 2")]
    [InlineData("mountType = 6, bone = 'hand', position = { 0, 0, 1 }", "10 1 0", "11 1 0")]
    [InlineData("mountType = 7, position = { 0, 0, 1 }, parentScale = { 1, 1, 1 }", "11 0 0", "11 0 1")]
    [InlineData("mountType = 8, equipId = 3", "10 0 0", "11 0 0")]
    [InlineData("mountType = 9, bone = 'hand'", "10 1 0", "11 2 0")]
    [InlineData("mountType = 10, equipId = 3", "10 2 0", "11 2 0")]
    [InlineData("mountType = 11, equipId = 3, position = { 0, 1, 0 }", "10 2 0", "11 2 0")]
    [InlineData("mountType = 12, equipId = 3", "10 0 0", "11 0 0")]
    public void The_attachment_type_of_an_effect_determines_its_position_and_what_it_follows(string table, string first, string later)
    {
        // With type 0, the offset of 1 along z is doubled by the scale and turned to +x, giving 12
        // 0 0, and then stays. Type 2 starts there too but follows only the movement, to 13 0 0.
        // Type 7 with a parent scale of 1 gives 11 0 0, then 11 0 1 after the turn.
        var effect = Play(table)!;
        AssertAt(first, effect);
        root.SetPositionAndRotation(new Vector3(11, 0, 0), Quaternion.Identity);
        // Moving root has already carried the hand to 11 1 0, so it is now at 11 2 0. Under type 1
        // the offset turns with the hand from +z to -x, hence 10 2 0, whereas type 3 follows root
        // alone and stays at height 1.
        hand.Position += Vector3.UnitY;
        GameLoop.RunFrame(0.1);
        AssertAt(later, effect);
    }

    [Theory]
    [InlineData("isAsync = false, path = ''")]
    [InlineData("isAsync = true, path = ''")]
    [InlineData("isAsync = true, path = '', delay = 0.1")]
    public void An_effect_without_an_asset_path_ends_and_calls_back_with_null(string table)
    {
        var results = new List<Transform?>();
        int ends = 0;
        view.onDestroyEffect = (_, _) => ends++;
        Assert.Null(view.PlayEffect("key", Table(table), results.Add));
        // Two frames make 0.2 seconds, enough for the delay of 0.1 in the last case.
        Run(2);
        // Exactly one null: the caller hears of the failure once, whichever way the effect was
        // requested.
        Assert.Equal([null], results);
        Assert.Equal(1, ends);
    }

    [Fact]
    public void A_reused_effect_does_not_keep_the_rotation_of_its_previous_use()
    {
        for (int i = 0; i < 2; i++)
        {
            var effect = Play("mountType = 2")!;
            // A turn added to one left over from the first use would give 180 degrees in the
            // second pass.
            Assert.Equal(90, effect.EulerAngles.Y, 0.01f);
            view.StopEffect("key");
        }
    }

    [Fact]
    public void An_effect_can_be_played_again_after_the_entity_it_was_attached_to_is_destroyed()
    {
        var other = new GameObject("other").AddComponent<Entity>();
        other.positionAgent = other.Transform;
        var table = Table("mountType = 9, followTarget = true");
        table.Set("hangTarget", LuaValue.From(other));
        // The flag permits the view to keep using the effect it has under this key, which is the
        // case that could return a destroyed object.
        table.Set("isNoNeedNewCreate", true);
        Assert.Same(other.Transform, view.PlayEffect("key", table, null)!.Parent);
        // The effect is a child of its target and is destroyed with it, without the view having
        // been asked to stop it.
        EngineObject.DestroyNow(other.GameObject);
        other = new GameObject("other").AddComponent<Entity>();
        other.positionAgent = other.Transform;
        table.Set("hangTarget", LuaValue.From(other));
        Assert.Same(other.Transform, view.PlayEffect("key", table, null)!.Parent);
    }

    [Fact]
    public void A_hit_stop_pauses_the_delay_and_duration_of_an_effect()
    {
        var ended = new List<(string, long)>();
        view.onDestroyEffect = (key, id) => ended.Add((key, id));
        // Null, since the delay has yet to pass. Without a freeze, the effect would start at 0.2
        // and end at 0.5 seconds.
        Assert.Null(Play("delay = 0.2, duration = 0.3, instanceId = 5, freezeWithAnimator = true"));
        view.FrameFreeze(0.45f);
        Run(4);
        // At 0.4 seconds the freeze of 0.45 still holds the delay. It then runs out at 0.65, so
        // the effect exists at 0.8 with 0.15 of its duration used.
        Assert.Null(view.GetEffect(5));
        Run(4);
        Assert.NotNull(view.GetEffect(5));
        view.FrameFreeze(0.45f);
        Run(4);
        // The second freeze lasts from 0.8 to 1.25, so the effect is still there at 1.2. The
        // remaining 0.15 seconds end at 1.4, before the last check at 1.6.
        Assert.NotNull(view.GetEffect(5));
        Run(4);
        Assert.Equal([("key", 5L)], ended);
        Assert.Null(view.GetEffectByKey("key"));
        // The object is back in the pool and only one was ever needed.
        Assert.Equal(1, AppFacade.spawnPool.Templates.Single().Waiting);
    }

    [Fact]
    public void Delayed_effects_requested_with_the_same_Lua_table_keep_the_values_it_had_at_their_request()
    {
        var table = Table("delay = 0.1, mountType = 4");
        foreach (int x in (int[])[1, 2])
        {
            // The table changes before the first effect has started, so reading it only at the
            // start would put both effects at x = 2.
            table.Set("position", LuaValue.From(new Vector3(x, 0, 0)));
            view.PlayEffect($"{x}", table, null);
        }

        Run(2);
        AssertAt("1 0 0", view.GetEffectByKey("1")!);
        AssertAt("2 0 0", view.GetEffectByKey("2")!);
    }

    [Fact]
    public void A_stopped_effect_remains_for_its_closing_delay_and_is_not_reused_meanwhile()
    {
        var effect = Play("mountType = 3")!;
        // The time is changed on this instance, not on the template, so the new instance below
        // closes without delay.
        effect.GameObject.GetComponent<DelayCloseEffect>()!.delayCloseTime = 0.25f;
        view.StopEffect("key");
        Run(1);
        Assert.Same(effect, view.GetEffectByKey("key"));

        // Played again while it fades out, it is a new instance.
        var renewed = Play("mountType = 3, isNoNeedNewCreate = true");
        // Even with the flag that permits reuse, a closing effect does not count as reusable.
        Assert.NotSame(effect, renewed);
        Assert.Same(renewed, view.GetEffectByKey("key"));
        view.StopEffectById(0);

        // The entity is hidden and shown meanwhile.
        view.HideEffect();
        view.ShowEffect();
        // 0.4 seconds have now passed since the stop, more than the closing delay of 0.25. Showing
        // the entity must not have revived the effect.
        Run(3);
        Assert.Null(view.GetEffectByKey("key"));
    }

    [Fact]
    public void The_longest_effect_duration_counts_an_effect_that_has_yet_to_start_as_five_seconds()
    {
        Play("duration = 3");
        Play("delay = 1");
        // The second effect has a delay but no duration and is still waiting, so it counts as 5
        // and exceeds the 3 of the first.
        Assert.Equal(5, view.GetShowEffectMaxDurationTime());
    }

    [Fact]
    public void Effects_of_a_removed_entity_keep_their_world_position()
    {
        var effect = Play("mountType = 1, bone = 'hand', duration = 3")!;
        Play("delay = 1");
        // The call also has to cope with an effect that is still delayed and has no object yet.
        view.SetShowEffectParentToPositionRoot();
        // A scale of zero would shrink an effect still attached to the hand to nothing and pull it
        // down to root.
        root.LocalScale = default;
        Run(1);
        AssertAt("10 1 0", effect);
        Assert.Equal(1, effect.WorldScale.X);
    }

    [Fact]
    public void Targets_of_effect_components_are_set_from_the_Lua_table_and_cleared_before_reuse()
    {
        var template = new GameObject("pieces");
        template.AddComponent<ZhangXinLei>().startBoneName = "hand";
        template.AddComponent<EffectSelfMoveBase>();
        template.AddComponent<YouhunCtrl>();
        template.AddComponent<BezierPathCtrl>().flyEffect = Part("thrown", template.Transform, default);
        template.AddComponent<ParticleFly>();
        var late = Part("late", template.Transform, default);
        late.GameObject.AddComponent<ZhangXinLei>();
        // Targets have to reach components on inactive children, too.
        late.GameObject.SetActive(false);
        AppFacade.spawnPool.CreatePool("effect/prefabs/pieces.prefab", template);
        var other = new GameObject("other").AddComponent<Entity>();
        other.positionAgent = Part("place", null, new Vector3(0, 0, 5));

        var table = Table("effect = 'pieces', path = 'pieces', zhangxinleiInfo = {}, youhunInfo = {}, bezierPathInfo = { targetPos = { x = 3, z = 4 } }, flyToSelf = true, flyBone = 'hand', flySpeed = 2");
        // The target key sits in two nested tables for the link and youhun components, but
        // directly in the effect's table for the self-moving one.
        foreach (var (info, key) in (ReadOnlySpan<(LuaTable, string)>)[(table.Get<LuaTable>("zhangxinleiInfo")!, "target"), (table.Get<LuaTable>("youhunInfo")!, "target"), (table, "EffectSelfMoveBaseTarget")])
            info.Set(key, LuaValue.From(other));
        var effect = view.PlayEffect("key", table, null)!;
        var thrown = effect.GetComponent<BezierPathCtrl>()!;
        var landed = new List<Vector3>();
        thrown.action = () => landed.Add(thrown.flyEffect!.Position);

        Assert.Equal((null, other.positionAgent), (effect.GetComponent<ZhangXinLei>()!.start, effect.GetComponent<ZhangXinLei>()!.target));
        Assert.Same(other.positionAgent, effect.Find("late")!.GetComponent<ZhangXinLei>()!.target);
        Assert.Same(other.positionAgent, effect.GetComponent<EffectSelfMoveBase>()!.target);
        Assert.Equal((other.positionAgent, true), (effect.GetComponent<YouhunCtrl>()!.target, effect.GetComponent<YouhunCtrl>()!.isOpen));
        Assert.Equal((hand, 2), (effect.GetComponent<ParticleFly>()!.targetTransform, effect.GetComponent<ParticleFly>()!.speed));
        Run(30);
        // The target position in the table has no y, which counts as 0. Landing is reported once,
        // although 3 seconds leave time for more.
        Assert.Equal(new Vector3(3, 0, 4), Assert.Single(landed), static (a, b) => Vector3.Distance(a, b) < 0.001f);

        // The targets stay while the effect is only hidden, and are reset before the pooled effect is reused.
        var (link, flight, teller) = (effect.GetComponent<ZhangXinLei>()!, effect.GetComponent<EffectSelfMoveBase>()!, effect.GameObject.AddComponent<EffectLuaBase>());
        int shown = 0;
        (flight.overCallback, teller.onEnableCallBack) = (() => { }, () => shown++);
        view.GameObject.SetActive(false);
        view.GameObject.SetActive(true);
        // Shown is 1 because the effect was enabled again once, which also proves that it really
        // had been hidden.
        Assert.Equal((other.positionAgent, other.positionAgent, 1), (link.target, flight.target, shown));
        Assert.NotNull(flight.overCallback);
        view.DestroyAllEffect();
        Assert.Same(effect, view.PlayEffect("key", Table("effect = 'pieces', path = 'pieces'"), null));
        // Shown stays at 1 although the reused object was enabled again: the callback was cleared
        // like the targets.
        Assert.Equal((null, null, null, 1), (link.target, effect.Find("late")!.GetComponent<ZhangXinLei>()!.target, flight.target, shown));
        Assert.Null(flight.overCallback);

        // They are also reset when the effect ends while it is hidden.
        flight.overCallback = () => { };
        // An object that is already inactive gets no further disable event, so the reset must not
        // depend on one.
        effect.GameObject.SetActive(false);
        view.DestroyAllEffect();
        Assert.Null(flight.overCallback);
    }

    [Fact]
    public void Basic_screen_effects_block_each_other_and_non_basic_ones_block_non_basic_ones_of_lower_priority()
    {
        var screen = view.GameObject.AddComponent<ScreenEffectView>();
        screen.Initialize();
        // A priority of -1 makes an effect basic.
        Assert.True(screen.PlayEffect("basic", Table("priority = -1")));
        Assert.False(screen.PlayEffect("second", Table("priority = -1")));
        Assert.True(screen.PlayEffect("alarm", Table("priority = 3, lastTime = 0.2, fadeoutTime = 0.2")));
        Assert.False(screen.PlayEffect("hint", Table("priority = 2")));
        Run(3);
        // The alarm lasts 0.2 seconds and fades for another 0.2, so it is present at 0.3 and gone
        // at 0.6. Until then it blocks the hint with its lower priority of 2.
        Assert.NotNull(view.GetEffectByKey("alarm"));
        Run(3);
        Assert.Null(view.GetEffectByKey("alarm"));
        Assert.True(screen.PlayEffect("hint", Table("priority = 2")));
        screen.StopEffect("hint");
        Assert.Null(view.GetEffectByKey("hint"));
        Assert.NotNull(view.GetEffectByKey("basic"));

        // An effect that ends by itself no longer blocks others of its priority.
        screen.KillEffect("basic");
        Assert.True(screen.PlayEffect("short", Table("priority = -1, duration = 0.2")));
        Run(4);
        Assert.True(screen.PlayEffect("basic", Table("priority = -1")));
    }

    [Fact]
    public void The_last_requested_screen_effect_plays_even_if_it_was_requested_in_an_end_callback()
    {
        var screen = view.GameObject.AddComponent<ScreenEffectView>();
        screen.Initialize();
        screen.PlayEffect("first", Table("priority = 4"));
        // Requesting the second effect ends the first, whose callback requests the third while the
        // second request is still in progress. The third is thus the latest and must win.
        view.onDestroyEffect = (key, _) =>
        {
            if (key == "first") screen.PlayEffect("third", Table("priority = 4"));
        };
        screen.PlayEffect("second", Table("priority = 4"));
        Assert.True(view.GetEffectByKey("third") && !view.GetEffectByKey("second"));
        screen.KillEffect("third");
        Assert.False(view.GetEffectByKey("third"));
    }

    /// <summary>Callbacks of the view and of an effect component make such calls, too.</summary>
    [Fact]
    public void After_random_calls_each_effect_has_ended_once_and_is_back_in_its_pool()
    {
        AppFacade.spawnPool.CreatePool("effect/prefabs/fading.prefab", new GameObject("fading", typeof(DelayCloseEffect), typeof(EffectLuaBase)));
        // Seeds make each run repeatable, and the final assertion includes the seed so that a
        // failure names it.
        for (int seed = 1; seed <= 300; seed++)
        {
            var (random, isEnding) = (new Random(seed), false);
            var (owner, faults, last) = (new GameObject("owner"), new List<string>(), 0L);
            // Only the callback of a renewed effect shows whether it is a new instance.
            var (live, renewed) = (new HashSet<long>(), new HashSet<long>());
            var (other, played) = (owner.AddComponent<EffectView>(), owner.AddComponent<ScreenEffectView>());
            var grip = Part("grip", root, default);
            other.InitEffect(root, null, _ => grip, null);
            played.Initialize();
            // An id leaves the record when its effect ends, so an id found in neither set has
            // ended twice. Half of the ends make another call from inside the callback.
            other.onDestroyEffect = (_, id) =>
            {
                if (!live.Remove(id) && !renewed.Remove(id)) faults.Add($"{id} ended twice");
                if (random.Next(2) == 0) Call();
            };
            for (int i = 0; i < 40; i++)
            {
                Call();
                if (random.Next(3) == 0) Run(1);
                // Delayed or loading effects have no object yet and are not counted, so the number
                // must equal the objects taken from the pools.
                int shown = live.Count(id => other.GetEffect(id));
                if (shown != InUse()) faults.Add($"{shown} effects have {InUse()} objects");
            }

            // Effects that scripts request during the destruction of the view end with it, too.
            isEnding = true;
            EngineObject.DestroyNow(owner);
            Assert.Equal((seed, "", 0, 0), (seed, string.Join(", ", faults), live.Count, InUse()));

            void Call()
            {
                string key = "abc"[random.Next(3)].ToString();
                switch (random.Next(12))
                {
                    case < 4:
                        bool isRenewed = isEnding || random.Next(3) == 0;
                        var table = Table($$"""
                            path = '{{(random.Next(2) == 0 ? "glow" : "fading")}}', mountType = {{random.Next(7)}}, bone = 'grip', instanceId = {{++last}}, isNoNeedNewCreate = {{(isRenewed ? "true" : "false")}},
                            delay = {{(isRenewed ? 0 : random.Next(-2, 2) * 0.1)}}, duration = {{random.Next(3) * 0.05}}, isAsync = {{(!isRenewed && random.Next(5) == 0 ? "true" : "false")}}
                            """);
                        // Nested calls raise last further, so the callback needs its own copy of
                        // the id.
                        long number = last;
                        (isRenewed ? renewed : live).Add(number);
                        other.PlayEffect(key, table, effect =>
                        {
                            // The callback shows that the renewed request got an instance of its
                            // own, whose end is now owed.
                            if (renewed.Remove(number)) live.Add(number);
                            if (effect.OrNull()?.GetComponent<EffectLuaBase>() is { } piece) piece.onDisableCallBack = () => { if (random.Next(3) == 0) Call(); };
                            if (random.Next(4) == 0) Call();
                        });
                        break;
                    case 4: other.StopEffect(key); break;
                    // This hits one of the three latest ids, which may have ended already.
                    case 5: other.StopEffectById(last - random.Next(3)); break;
                    case 6: other.HideEffect(); break;
                    case 7: other.ShowEffect(); break;
                    case 8: owner.SetActive(random.Next(3) > 0); break;
                    // Half of these cases announce the release of root; the others fall through to
                    // the next case and destroy the bone with whatever is attached to it.
                    case 9 when random.Next(2) == 0: Framework.PoolReturnListener.RaiseReleased(root.GameObject); break;
                    case 9:
                        EngineObject.DestroyNow(grip.GameObject);
                        // The lookup given to InitEffect captures the variable, so later effects
                        // find the new bone.
                        grip = Part("grip", root, default);
                        break;
                    case 10:
                        // The id is recorded before the call, because the effect could end within
                        // it. It is taken out again if the request was refused and no such effect
                        // exists.
                        live.Add(++last);
                        long id = last;
                        if (!played.PlayEffect(key, Table($"instanceId = {id}, priority = {random.Next(-1, 2)}, fadeoutTime = {random.Next(2) * 0.1}")) && !other.GetEffect(id)) live.Remove(id);
                        break;
                    default: played.StopEffect(key); break;
                }
            }
        }

        static int InUse() => AppFacade.spawnPool.Templates.Sum(static template => template.Spawned);
    }

    private Transform? Play(string table) => view.PlayEffect("key", Table(table), null);

    /// <summary>
    /// Fields come after the defaults, so a path given there replaces 'glow'.
    /// </summary>
    private static LuaTable Table(string fields) => (LuaTable)AppFacade.luaManager.DoString($"return {{ effect = 'glow', path = 'glow', {fields} }}")![0]!;

    /// <summary>
    /// The position is set in world space before the parent is assigned, and attaching keeps it.
    /// </summary>
    private static Transform Part(string name, Transform? parent, Vector3 place)
    {
        var part = new GameObject(name).Transform;
        part.Position = place;
        part.SetParent(parent);
        return part;
    }

    private static void AssertAt(string place, Transform effect)
    {
        float[] at = [.. place.Split(' ').Select(float.Parse)];
        Assert.True(Vector3.Distance(new Vector3(at), effect.Position) < 0.001f, $"expected {place}, got {effect.Position}");
    }

    private static void Run(int frames)
    {
        // The argument counts frames, not seconds: Run(3) advances 0.3 seconds.
        for (int i = 0; i < frames; i++) GameLoop.RunFrame(0.1);
    }
}
