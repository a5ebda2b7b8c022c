using Engine.UI;
using Engine.UI.Controls;
using KX.Core;
using KX.Entites;
using KX.Utility;

namespace Velmora.Panel;

/// <summary>A skill at hand: shows when it is ready, and tells the hero's scripts what is done to it.</summary>
[Exposed]
public class SkillSlot : View
{
    /// <summary>Seconds. What is less counts as nothing.</summary>
    private const double EPS = 0.001;

    /// <summary>The slot whose aimed skill is held and is cast on release. Others don't react meanwhile.</summary>
    private static SkillSlot? aiming;

    private readonly SpeedString text = new(5);
    private Countdown wait;
    private Countdown chance;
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

    /// <summary>Presses do nothing.</summary>
    public bool ban;

    /// <summary>The skill is used when the slot is let go with the finger still on it, rather than when it is pressed.</summary>
    [Exposed] public bool useSkillInRelease { get; set; }

    // ---- Who listens -----------------------------------------------------------------------------------------

    [Exposed] public Action? actionUseSkill { get; set; }

    /// <summary>The slot was pressed while it is ready.</summary>
    [Exposed] public Action? actionPressFx { get; set; }

    [Exposed] public Action? actionCDEnd { get; set; }

    /// <summary>The wait was called off.</summary>
    [Exposed] public Action? actionCDReset { get; set; }

    [Exposed] public override string[] messages => ["ENTER_CUTSCENE"];

    // ---- What scripts say ------------------------------------------------------------------------------------

    [Exposed]
    public void SetSlotInfo(int id, bool enableCD, bool useSkillInRelease) =>
        (slotId, this.enableCD, this.useSkillInRelease) = (id, enableCD, useSkillInRelease);

    [Exposed]
    public void SetSkillInfo(int id, float cd)
    {
        (skillId, wait.Length) = (id, cd);
        ClearCd();
    }

    [Exposed]
    public void SetSkillCdInfo(float totalCD, bool enableCD)
    {
        (isDurationTime, wait.Length, this.enableCD) = (false, totalCD, enableCD);
        ShowCd(enableCD);
    }

    /// <summary>Says when the skill is ready, by the server's time; 0 for now.</summary>
    [Exposed]
    public void SetSkillNt(double nt)
    {
        if (nt < EPS)
        {
            if (skillNt > EPS) actionCDReset?.Invoke();
            ClearCd();
        }

        Await(nt);
    }

    /// <summary>Opens or closes a short chance to use the skill again.</summary>
    [Exposed]
    public void SetQteInfo(bool inQte, double lastTime, double nextTime)
    {
        chance.Length = lastTime;
        chance.Begin(nextTime);
        SetQte(inQte);
    }

    /// <summary>Counts how long a change lasts, rather than a wait.</summary>
    [Exposed] public void SetEvolutionSkillCdInfo(float evoContinueTime, bool enableCD) => (wait.Length, isDurationTime) = (evoContinueTime, true);

    [Exposed] public void SetEvolutionSkillNt(double evoContinueTime) => Await(evoContinueTime);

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

    // ---- Its life --------------------------------------------------------------------------------------------

    protected override void OnAdded()
    {
        base.OnAdded();
        btn = GetComponent<UIButton>();
        cdTimeLabel = Find<Label>("CDTime");
        (maskSprite, specialCDSprite, maskBkg, qteImage) = (Find<Image>("Mask"), Find<Image>("SpecialCDTime"), Find<Image>("MaskImage"), Find<Image>("QteImage"));
        // Scripts may have set a cooldown before the slot was ever active.
        HideCd();
        Show(qteImage, false);
        if (GetComponent<TouchPan>() is { } pan) pan.actionClick += () => actionUseSkill?.Invoke();
    }

    /// <summary>A panel that closes has its buttons forget who listens, and may be opened again.</summary>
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

    /// <summary>A slot that is switched off while it is held lets go, and nothing is cast.</summary>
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

    // ---- Pressing and letting go -----------------------------------------------------------------------------

    private void OnPress()
    {
        if (ban) return;
        if (useSkillInRelease)
        {
            if (aiming) return;
            (aiming, isPressInside) = (this, true);
        }
        else
        {
            actionUseSkill?.Invoke();
        }

        isPressing = true;
        Tell("skillBtnDown", slotId);
        if (!inCd) actionPressFx?.Invoke();
    }

    /// <summary>The button lets go as well when it is switched off, and may be the first to hear of that.</summary>
    private void OnRelease() => OnRelease(isPressInside && btn!.IsActiveAndEnabled);

    private void OnLongPress() => Tell("showSkillCircle", skillId);

    private void OnRelease(bool uses)
    {
        if (aiming == this)
        {
            aiming = null;
            // The slot may have got a skill meanwhile that is cast on press.
            if (uses && useSkillInRelease && !ban) actionUseSkill?.Invoke();
        }

        Tell("hideSkillCircle", true);
        isPressing = false;
        Tell("skillBtnUp", slotId);
    }

    private void FollowFinger()
    {
        var rect = (RectTransform)Transform;
        if (btn.OrNull()?.eventData is not { } pointer || !rect.TryFindPoint(pointer.Position, out var point)) return;
        float reach = rect.Rect.Width / 2;
        bool isInside = MathF.Abs(point.X) <= reach && MathF.Abs(point.Y) <= reach;
        if (isInside == isPressInside) return;
        isPressInside = isInside;
        Tell("changeSkillCircle", isInside);
    }

    private static void Tell(string function, Scripting.LuaValue about) => EntityMainPlayer.p.OrNull()?.CallLua(function, about);

    // ---- Waiting ---------------------------------------------------------------------------------------------

    /// <summary>Shows a wait at once: the slot darkens in the frame of the key.</summary>
    private void Await(double end)
    {
        skillNt = end;
        wait.Begin(end);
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

        if (cdTimeLabel && wait.TryWrite(now, text)) cdTimeLabel!.Write(text.Characters);
        float left = wait.ShareAt(now);
        if (maskSprite) maskSprite!.FillAmount = left;
        if (specialCDSprite) specialCDSprite!.FillAmount = isDurationTime ? left : 1 - left;
        if (!inCd) Show(maskBkg, true);
        inCd = true;
    }

    private void EndCd()
    {
        ClearCd();
        if (!isDurationTime) actionCDEnd?.Invoke();
        isDurationTime = false;
    }

    private void UpdateQte()
    {
        float left = chance.ShareAt(ServerClock.Now);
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
