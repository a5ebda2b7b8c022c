using Engine.UI;
using Engine.UI.Controls;
using KX.Core;
using KX.Entites;
using KX.Utility;

namespace Velmora.Panel;

/// <summary>
/// A quick slot for a skill. Shows its cooldown, raises an event to cast it, and notifies the hero's scripts when it is pressed and
/// released.
/// </summary>
[Exposed]
public class SkillSlot : View
{
    /// <summary>A cooldown that ends before this server time, in seconds, counts as reset.</summary>
    private const double MinEndTime = 0.001;

    /// <summary>The pressed slot whose skill is cast on release. Other such slots ignore presses meanwhile.</summary>
    private static SkillSlot? aiming;

    private readonly SpeedString text = new(5);
    private Countdown cooldown;
    private Countdown qteWindow;
    private UIButton? btn;
    private Image? maskBkg;
    private Image? maskSprite;
    private Image? specialCDSprite;
    private Image? qteImage;
    private Label? cdTimeLabel;
    private int slotId;
    private int skillId;
    private double skillNt;
    private bool enableCD;
    private bool inCd;
    private bool inQte;
    private bool isDurationTime;
    private bool isPressing;
    private bool isPressInside;

    /// <summary>Whether the slot is blocked: it ignores presses and clicks, and casts nothing when it is released.</summary>
    public bool ban;

    /// <summary>Whether the skill is cast when the slot is released with the finger still on it, instead of when it is pressed.</summary>
    [Exposed] public bool useSkillInRelease { get; set; }

    // ---- Callbacks -------------------------------------------------------------------------------------------

    [Exposed] public Action? actionUseSkill { get; set; }

    /// <summary>Raised when the slot is pressed while it shows no cooldown.</summary>
    [Exposed] public Action? actionPressFx { get; set; }

    [Exposed] public Action? actionCDEnd { get; set; }

    /// <summary>Raised when <see cref="SetSkillNt"/> resets a cooldown.</summary>
    [Exposed] public Action? actionCDReset { get; set; }

    [Exposed] public override string[] messages => ["ENTER_CUTSCENE"];

    // ---- For scripts -----------------------------------------------------------------------------------------

    [Exposed]
    public void SetSlotInfo(int id, bool enableCD, bool useSkillInRelease) =>
        (slotId, this.enableCD, this.useSkillInRelease) = (id, enableCD, useSkillInRelease);

    [Exposed]
    public void SetSkillInfo(int id, float cd)
    {
        (skillId, cooldown.Length) = (id, cd);
        ClearCd();
    }

    [Exposed]
    public void SetSkillCdInfo(float totalCD, bool enableCD)
    {
        (isDurationTime, cooldown.Length, this.enableCD) = (false, totalCD, enableCD);
        ShowCd(enableCD);
    }

    /// <summary>Starts a cooldown that ends at a server time in seconds; 0 resets the current one.</summary>
    [Exposed]
    public void SetSkillNt(double nt)
    {
        bool isReset = nt < MinEndTime && skillNt > MinEndTime;
        if (nt < MinEndTime) ClearCd();
        StartCooldown(nt);
        if (isReset) actionCDReset?.Invoke();
    }

    /// <summary>Opens or closes the time window in which the skill can be used again. Opening it ends the current cooldown.</summary>
    /// <param name="lastTime">The duration of the window in seconds.</param>
    /// <param name="nextTime">The server time in seconds at which the window ends.</param>
    [Exposed]
    public void SetQteInfo(bool inQte, double lastTime, double nextTime)
    {
        qteWindow.Length = lastTime;
        qteWindow.Begin(nextTime);
        SetQte(inQte);
    }

    /// <summary>
    /// Makes the slot show the remaining time of an evolved skill instead of a cooldown. <see cref="SetEvolutionSkillNt"/> then starts the time.
    /// </summary>
    /// <param name="evoContinueTime">The total duration in seconds.</param>
    /// <param name="enableCD">Not used.</param>
    [Exposed] public void SetEvolutionSkillCdInfo(float evoContinueTime, bool enableCD) => (cooldown.Length, isDurationTime) = (evoContinueTime, true);

    [Exposed] public void SetEvolutionSkillNt(double evoContinueTime) => StartCooldown(evoContinueTime);

    [Exposed]
    public void ClearCd()
    {
        HideCd();
        skillNt = 0;
    }

    private void HideCd()
    {
        if (cdTimeLabel) cdTimeLabel!.Text = "";
        if (maskSprite)
        {
            maskSprite!.FillAmount = 0;
            Show(maskBkg, false);
            if (specialCDSprite) specialCDSprite!.FillAmount = isDurationTime ? 0 : 1;
        }

        inCd = false;
    }

    [Exposed]
    public void ShowCd(bool show)
    {
        Show(cdTimeLabel, show);
        Show(maskSprite, show);
    }

    [Exposed]
    public void SetButtonEnable(bool enable)
    {
        if (btn)
        {
            btn!.Interactable = enable;
            if (!enable) btn.PauseTween();
        }

        ShowCd(enable);
    }

    // ---- Life cycle ------------------------------------------------------------------------------------------

    protected override void OnAdded()
    {
        base.OnAdded();
        btn = GetComponent<UIButton>();
        cdTimeLabel = Find<Label>("CDTime");
        (maskSprite, specialCDSprite, maskBkg, qteImage) = (Find<Image>("Mask"), Find<Image>("SpecialCDTime"), Find<Image>("MaskImage"), Find<Image>("QteImage"));
        // Scripts may have set a cooldown before the slot was ever active.
        HideCd();
        Show(qteImage, false);
        if (GetComponent<TouchPan>() is { } pan) pan.actionClick += OnPanClick;
    }

    /// <summary>
    /// Subscribes to the events of the button, unless a <see cref="TouchPan"/> reports the clicks. Repeated whenever the slot is enabled, since
    /// closing a panel clears the callbacks of its buttons.
    /// </summary>
    protected override void OnEnable()
    {
        if (!btn || GetComponent<TouchPan>()) return;
        btn!.actionPress += OnPress;
        btn.actionRelease += OnRelease;
        btn.actionLongPress += OnLongPress;
    }

    protected override void OnFixedStep()
    {
        if (isPressing && useSkillInRelease) FollowFinger();
        if (inQte && qteImage) UpdateQte();
        if (enableCD) UpdateCd();
        else if (inCd) HideCd();
    }

    /// <summary>Releases a slot that is being held, without casting its skill, and unsubscribes from the button.</summary>
    protected override void OnDisable()
    {
        if (isPressing) OnRelease(uses: false);
        if (!btn) return;
        btn!.actionPress -= OnPress;
        btn.actionRelease -= OnRelease;
        btn.actionLongPress -= OnLongPress;
    }

    [Exposed]
    public override void OnMessage(IMessage message)
    {
        if (isPressing) OnRelease(uses: false);
    }

    // ---- Presses ---------------------------------------------------------------------------------------------

    private void OnPress()
    {
        if (ban || (useSkillInRelease && aiming)) return;
        if (useSkillInRelease) (aiming, isPressInside) = (this, true);
        // Read before the callback, since the skill may start its cooldown at once. It may also hide the slot, which ends the press.
        bool wasReady = !inCd;
        isPressing = true;
        if (!useSkillInRelease) actionUseSkill?.Invoke();
        if (!isPressing) return;
        CallHero("skillBtnDown", slotId);
        if (wasReady) actionPressFx?.Invoke();
    }

    /// <summary>Handles the release of the button. Casts an aimed skill if the finger is still on the slot and the button is enabled.</summary>
    private void OnRelease() => OnRelease(isPressInside && btn!.IsActiveAndEnabled);

    private void OnPanClick()
    {
        if (!ban) actionUseSkill?.Invoke();
    }

    private void OnLongPress() => CallHero("showSkillCircle", skillId);

    private void OnRelease(bool uses)
    {
        bool wasAiming = aiming == this;
        if (wasAiming) aiming = null;
        isPressing = false;
        // The slot may have got a skill meanwhile that is cast on press.
        if (wasAiming && uses && useSkillInRelease && !ban) actionUseSkill?.Invoke();
        CallHero("hideSkillCircle", true);
        CallHero("skillBtnUp", slotId);
    }

    private void FollowFinger()
    {
        var rect = (RectTransform)Transform;
        if (btn.OrNull()?.eventData is not { } pointer || !rect.TryFindPoint(pointer.Position, out var point)) return;
        float reach = rect.Rect.Width / 2;
        bool isInside = MathF.Abs(point.X) <= reach && MathF.Abs(point.Y) <= reach;
        if (isInside == isPressInside) return;
        isPressInside = isInside;
        CallHero("changeSkillCircle", isInside);
    }

    private static void CallHero(string function, Scripting.LuaValue about) => EntityMainPlayer.p.OrNull()?.CallLua(function, about);

    // ---- Cooldown --------------------------------------------------------------------------------------------

    /// <summary>
    /// Starts a cooldown that ends at a server time, and shows it at once, so that the slot darkens in the same frame as the key press.
    /// </summary>
    private void StartCooldown(double end)
    {
        skillNt = end;
        cooldown.Begin(end);
        if (enableCD) UpdateCd();
    }

    private void UpdateCd()
    {
        double now = ServerClock.Now;
        if (skillNt <= now || inQte)
        {
            if (inCd) EndCd();
            return;
        }

        if (cdTimeLabel && cooldown.TryWrite(now, text)) cdTimeLabel!.Write(text.Characters);
        float left = cooldown.GetFraction(now);
        if (maskSprite) maskSprite!.FillAmount = left;
        if (specialCDSprite) specialCDSprite!.FillAmount = isDurationTime ? left : 1 - left;
        if (!inCd) Show(maskBkg, true);
        inCd = true;
    }

    private void EndCd()
    {
        ClearCd();
        bool wasCooldown = !isDurationTime;
        isDurationTime = false;
        if (wasCooldown) actionCDEnd?.Invoke();
    }

    private void UpdateQte()
    {
        float left = qteWindow.GetFraction(ServerClock.Now);
        if (left > 0) qteImage!.FillAmount = left;
        else SetQte(false);
    }

    private void SetQte(bool isOpen)
    {
        inQte = isOpen;
        Show(qteImage, isOpen);
    }

    private static void Show(Component? part, bool isShown)
    {
        if (part && part!.GameObject.ActiveSelf != isShown) part.GameObject.SetActive(isShown);
    }

    private T? Find<T>(string name) where T : Component => Transform.Find(name).OrNull()?.GetComponent<T>();
}
