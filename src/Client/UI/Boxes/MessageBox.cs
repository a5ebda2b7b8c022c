using System.Collections;
using System.Globalization;
using Engine.Assets;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using KX.Const;
using KX.Core;

namespace KX.Manager;

/// <summary>Tells the player something, and asks with up to two buttons.</summary>
[Exposed]
public class MessageBox : UIView
{
    /// <summary>The panel of this name is a box; several may be open at once.</summary>
    public const string PanelName = "MessageBox";

    private const string Template = "InitScene/Prefabs/MessageBox";
    private const string LeftButton = "Panel/Grid/LButton", LeftLabel = "Panel/Grid/LButton/LLabel";
    private const string RightButton = "Panel/Grid/RButton", RightLabel = "Panel/Grid/RButton/RLabel";

    /// <summary>Seconds until a box takes the keys: whoever is just jumping shall not answer it by accident.</summary>
    private const double Pause = 0.5;

    /// <summary>Those that are there, whatever they lie on, the foremost last.</summary>
    private static readonly List<MessageBox> shown = [];

    /// <summary>When another one came to the front.</summary>
    private static double inFrontSince;

    /// <summary>The frame in which one was answered last.</summary>
    private static int answered = -1;

    private Routine? countdown;

    /// <summary>Seconds until a button presses itself; null when none does.</summary>
    private int? secondsLeft;

    /// <summary>Whether a question waits for its answer, or gets it in this frame: the key that gives it means nothing else.</summary>
    [Exposed] public static bool IsAnyOpen => Foremost || answered == Time.FrameCount;

    internal static MessageBox? Foremost => shown.FindLast(static box => box.Transform.LocalScale != Vector3.Zero);

    /// <summary>What the box says. Setting it changes nothing on the screen, but what the buttons do.</summary>
    [Exposed] public MessageBoxInfo msgBoxInfo { get; set; } = new();

    /// <summary>Opens a box over everything, without the panels of the interface.</summary>
    public static MessageBox Open(MessageBoxInfo info)
    {
        var template = AssetStore.LoadBuiltIn<GameObject>(Template) ?? throw new FileNotFoundException($"The game lacks its file {Template}. Install it anew.");
        var box = GameObject.Instantiate(template, Facade.GetManager<UIManager>().uiRootCanvas.Transform).GetOrAddComponent<MessageBox>();
        box.SetMessageBoxInfo(info);
        box.OnCreate();
        return box;
    }

    /// <summary>Tells the player that a panel can't be opened. This box needs none of what may be damaged. A click beside it goes on without the panel.</summary>
    internal static void TellMissing(string panel, Action tryAgain) => Open(MessageBoxInfo.GetMessageInfo(
        Texts.SomethingMissing, string.Format(CultureInfo.InvariantCulture, Texts.DamagedPanel, panel),
        Texts.Quit, static _ => Application.Quit(),
        Texts.TryAgain, box =>
        {
            Destroy(box.GameObject);
            tryAgain();
        },
        static box => Destroy(box.GameObject)));

    // ---- What it shows ---------------------------------------------------------------------------------------

    [Exposed]
    public void SetMessageBoxInfo(MessageBoxInfo info)
    {
        msgBoxInfo = info;
        Write("Panel/Title/TitleBG/TitleLabel", info.title);
        RefreshContenet(info.content);
        SetButton(LeftButton, info.btnLActive, () => Run(msgBoxInfo.btnLAction));
        SetButton(RightButton, info.btnRActive, () => Run(msgBoxInfo.btnRAction));
        Write(LeftLabel, LeftText);
        Write(RightLabel, RightText);
        Find<UIButton>("Mask").actionClick = OnEscape;

        countdown?.Stop();
        secondsLeft = info.autoDelayTimes > 0 ? info.autoDelayTimes : null;
        StartCountDown();
    }

    [Exposed]
    public void SetMessageBoxInfo(string title, string content, UIAction? escAction = null) =>
        SetMessageBoxInfo(MessageBoxInfo.GetMessageInfo(title, content, escAction));

    [Exposed]
    public void SetMessageBoxInfo(string title, string content, string btnLabel, UIAction? btnAction, UIAction? escAction = null) =>
        SetMessageBoxInfo(MessageBoxInfo.GetMessageInfo(title, content, btnLabel, btnAction, escAction));

    [Exposed]
    public void SetMessageBoxInfo(string title, string content, string btnLLabel, UIAction? btnLAction, string btnRLabel, UIAction? btnRAction, UIAction? escAction = null) =>
        SetMessageBoxInfo(MessageBoxInfo.GetMessageInfo(title, content, btnLLabel, btnLAction, btnRLabel, btnRAction, escAction));

    [Exposed] public void RefreshContenet(string text) => Write("Panel/ContentLabel", text);

    /// <summary>Shows how far something is, on boxes that have a bar.</summary>
    [Exposed]
    public void SetProgressBarInfo(float value, string text)
    {
        if (Transform.Find("Panel/ProgressBar")?.GetComponent<Slider>() is not { } bar) return;
        bar.GameObject.SetActive(true);
        bar.Value = value;
        Write("Panel/ProgressBar/Precent", text);
    }

    [Exposed]
    public void ShowHideBtn(bool show)
    {
        Find<UIButton>(LeftButton).GameObject.SetActive(show);
        Find<UIButton>(RightButton).GameObject.SetActive(show);
    }

    // ---- What it answers -------------------------------------------------------------------------------------

    public override void OnEscape() => msgBoxInfo.escAction?.Invoke(this);

    [Exposed]
    public override void OnMessage(IMessage message)
    {
        if (message is { name: "UI_REFRESH_UI", body: MessageBoxInfo info }) SetMessageBoxInfo(info);
    }

    protected override void OnEnable()
    {
        shown.Add(this);
        inFrontSince = Time.RealTime;
        EventSystem.Current.OrNull()?.Select(null);
        Dropdown.CloseOpen();
        // Over every panel, also one that is opened later: the keys belong to the box as long as it is there.
        var canvas = GameObject.GetOrAddComponent<Canvas>();
        canvas.OverrideSorting = true;
        canvas.SortingOrder = GameConst.HIGHEST_PANEL_DEPTH + 1;
        StartCountDown();
    }

    protected override void OnDisable()
    {
        shown.Remove(this);
        inFrontSince = Time.RealTime;
        answered = Time.FrameCount;
    }

    /// <summary>Keeps the keys among the buttons. They begin at the right one, which is the amber one, or else the only one.</summary>
    protected override void OnFrame()
    {
        if (Foremost != this || Time.RealTime < inFrontSince + Pause || EventSystem.Current.OrNull() is not { } system) return;
        if (system.Selected.OrNull()?.Transform.IsChildOf(Transform) == true) return;
        var right = Find<UIButton>(RightButton).GameObject;
        system.Select(right.ActiveSelf ? right : Find<UIButton>(LeftButton).GameObject);
    }

    private void Run(UIAction? action)
    {
        if (action is null) Facade.GetManager<UIManager>().CloseUIPanel(this, false);
        else action(this);
    }

    /// <summary>Starts the countdown, or continues the one that ended when the box was disabled.</summary>
    private void StartCountDown()
    {
        if (secondsLeft is not null && GameObject.ActiveInHierarchy) countdown = StartRoutine(CountDown());
    }

    /// <summary>Counts on the button that will press itself.</summary>
    private IEnumerator CountDown()
    {
        for (; ; secondsLeft--)
        {
            var info = msgBoxInfo;
            Write(info.autoDelayLeft ? LeftLabel : RightLabel, $"{(info.autoDelayLeft ? LeftText : RightText)}({secondsLeft})");
            if (secondsLeft <= 0) break;
            yield return new WaitSeconds(1);
        }

        secondsLeft = null;
        Run(msgBoxInfo.autoDelayLeft ? msgBoxInfo.btnLAction : msgBoxInfo.btnRAction);
    }

    private string LeftText => msgBoxInfo.btnLText ?? Texts.Of("BTN_CANCEL");

    private string RightText => msgBoxInfo.btnRText ?? Texts.Of("BTN_OK");

    // ---- Its parts -------------------------------------------------------------------------------------------

    private void SetButton(string path, bool active, Action action)
    {
        var button = Find<UIButton>(path);
        button.GameObject.SetActive(active);
        button.actionClick = action;
    }

    private void Write(string path, string text) => Find<Label>(path).Text = text;
}
