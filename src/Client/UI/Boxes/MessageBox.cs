using System.Collections;
using System.Globalization;
using Engine.Assets;
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Events;
using KX.Const;
using KX.Core;

namespace KX.Manager;

/// <summary>A modal message box with up to two buttons.</summary>
[Exposed]
public class MessageBox : UIView
{
    /// <summary>The panel name of message boxes. Several may be open at once.</summary>
    public const string PanelName = "MessageBox";

    private const string Template = "InitScene/Prefabs/MessageBox";
    private const string LeftButton = "Panel/Grid/LButton", LeftLabel = "Panel/Grid/LButton/LLabel";
    private const string RightButton = "Panel/Grid/RButton", RightLabel = "Panel/Grid/RButton/RLabel";

    /// <summary>
    /// Delay in seconds before the foremost box takes the keyboard focus, so that a player who is just jumping doesn't answer it by
    /// accident.
    /// </summary>
    private const double FocusDelay = 0.5;

    /// <summary>The active message boxes, the last activated one last. Includes hidden ones, whose scale is 0.</summary>
    private static readonly List<MessageBox> activeBoxes = [];

    /// <summary>The real time in seconds at which a box was last activated or deactivated.</summary>
    private static double focusDelayStart;

    /// <summary>The frame in which a box was last closed or deactivated.</summary>
    private static int lastClosedFrame = -1;

    /// <summary>The frame in which the box was last answered or closed. It isn't destroyed until the end of that frame.</summary>
    private int lastAnswerFrame = -1;

    private Routine? countdown;

    /// <summary>Seconds until a button is triggered automatically; null without a countdown.</summary>
    private int? secondsLeft;

    /// <summary>Whether a message box is visible, or was closed in this frame: the key that closed it must not trigger anything else.</summary>
    [Exposed] public static bool IsAnyOpen => Foremost || lastClosedFrame == Time.FrameCount;

    internal static MessageBox? Foremost => activeBoxes.FindLast(static box => box.Transform.LocalScale != Vector3.Zero);

    /// <summary>
    /// The title, text and buttons of the box. Setting it replaces the actions of the buttons, but not what the box shows: call
    /// <see cref="SetMessageBoxInfo(MessageBoxInfo)"/> for both.
    /// </summary>
    [Exposed] public MessageBoxInfo msgBoxInfo { get; set; } = new();

    /// <summary>Called when the box is destroyed, whether it was answered or not.</summary>
    internal Action? Destroyed { get; set; }

    /// <summary>
    /// Opens a message box from a built-in template, without the panel system. It stays open until one of its actions destroys it: a button without
    /// an action doesn't close it.
    /// </summary>
    public static MessageBox Open(MessageBoxInfo info)
    {
        var template = AssetStore.LoadBuiltIn<GameObject>(Template) ?? throw new FileNotFoundException($"The game lacks its file {Template}. Install it anew.");
        var box = GameObject.Instantiate(template, Facade.GetManager<UIManager>().uiRootCanvas.Transform).GetOrAddComponent<MessageBox>();
        box.SetMessageBoxInfo(info);
        box.OnCreate();
        return box;
    }

    /// <summary>
    /// Opens a message box that reports that a panel can't be opened. The player can quit the game or try again; Escape or a click beside the box
    /// continues without the panel. The box needs no panel files, which may be damaged.
    /// </summary>
    internal static void ReportMissing(string panel, Action tryAgain) => Open(MessageBoxInfo.GetMessageInfo(
        Texts.SomethingMissing, string.Format(CultureInfo.InvariantCulture, Texts.DamagedPanel, panel),
        Texts.Quit, static _ => Application.Quit("the player chose it, since a panel can't be opened"),
        Texts.TryAgain, box =>
        {
            Destroy(box.GameObject);
            tryAgain();
        },
        static box => Destroy(box.GameObject)));

    // ---- Content ---------------------------------------------------------------------------------------------

    [Exposed]
    public void SetMessageBoxInfo(MessageBoxInfo info)
    {
        msgBoxInfo = info;
        SetText("Panel/Title/TitleBG/TitleLabel", info.title);
        RefreshContenet(info.content);
        SetButton(LeftButton, info.btnLActive, () => Run(msgBoxInfo.btnLAction));
        SetButton(RightButton, info.btnRActive, () => Run(msgBoxInfo.btnRAction));
        SetText(LeftLabel, LeftText);
        SetText(RightLabel, RightText);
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

    [Exposed] public void RefreshContenet(string text) => SetText("Panel/ContentLabel", text);

    /// <summary>Sets the value and the text of the progress bar, and shows it. Has no effect on boxes without one.</summary>
    /// <param name="value">From 0 to 1.</param>
    [Exposed]
    public void SetProgressBarInfo(float value, string text)
    {
        if (Transform.Find("Panel/ProgressBar")?.GetComponent<Slider>() is not { } bar) return;
        bar.GameObject.SetActive(true);
        bar.Value = value;
        SetText("Panel/ProgressBar/Precent", text);
    }

    [Exposed]
    public void ShowHideBtn(bool show)
    {
        Find<UIButton>(LeftButton).GameObject.SetActive(show);
        Find<UIButton>(RightButton).GameObject.SetActive(show);
    }

    // ---- Input and focus -------------------------------------------------------------------------------------

    public override void OnEscape()
    {
        lastAnswerFrame = Time.FrameCount;
        msgBoxInfo.escAction?.Invoke(this);
    }

    public override void OnDestroyUI(bool force)
    {
        lastAnswerFrame = Time.FrameCount;
        base.OnDestroyUI(force);
    }

    [Exposed]
    public override void OnMessage(IMessage message)
    {
        if (message is { name: "UI_REFRESH_UI", body: MessageBoxInfo info }) SetMessageBoxInfo(info);
    }

    protected override void OnEnable()
    {
        activeBoxes.Add(this);
        focusDelayStart = Time.RealTime;
        EventSystem.Current.OrNull()?.Select(null);
        Dropdown.CloseOpen();
        // In front of every panel, including those opened later: the box has the keyboard focus as long as it is visible.
        var canvas = GameObject.GetOrAddComponent<Canvas>();
        canvas.OverrideSorting = true;
        canvas.SortingOrder = GameConst.HIGHEST_PANEL_DEPTH + 1;
        StartCountDown();
    }

    protected override void OnDisable()
    {
        activeBoxes.Remove(this);
        focusDelayStart = Time.RealTime;
        lastClosedFrame = Time.FrameCount;
    }

    protected override void Release()
    {
        Destroyed?.Invoke();
        base.Release();
    }

    /// <summary>Moves the keyboard focus to the foremost box after <see cref="FocusDelay"/>: to its right button or, if hidden, the left.</summary>
    protected override void OnFrame()
    {
        // The answer may have selected an input field, which keeps the focus.
        if (lastAnswerFrame == Time.FrameCount || Foremost != this || Time.RealTime < focusDelayStart + FocusDelay || EventSystem.Current.OrNull() is not { } system) return;
        if (system.Selected.OrNull()?.Transform.IsChildOf(Transform) == true) return;
        var right = Find<UIButton>(RightButton).GameObject;
        system.Select(right.ActiveSelf ? right : Find<UIButton>(LeftButton).GameObject);
    }

    private void Run(UIAction? action)
    {
        lastAnswerFrame = Time.FrameCount;
        if (action is null) Facade.GetManager<UIManager>().CloseUIPanel(this, false);
        else action(this);
    }

    /// <summary>Starts the countdown, or continues the one that was interrupted when the box was deactivated.</summary>
    private void StartCountDown()
    {
        if (secondsLeft is not null && GameObject.ActiveInHierarchy) countdown = StartRoutine(CountDown());
    }

    /// <summary>
    /// Shows the remaining seconds on the button that <see cref="MessageBoxInfo.autoDelayLeft"/> selects, and runs its action at the end.
    /// </summary>
    private IEnumerator CountDown()
    {
        for (; ; secondsLeft--)
        {
            var info = msgBoxInfo;
            SetText(info.autoDelayLeft ? LeftLabel : RightLabel, $"{(info.autoDelayLeft ? LeftText : RightText)}({secondsLeft})");
            if (secondsLeft <= 0) break;
            yield return new WaitSeconds(1);
        }

        secondsLeft = null;
        Run(msgBoxInfo.autoDelayLeft ? msgBoxInfo.btnLAction : msgBoxInfo.btnRAction);
    }

    private string LeftText => msgBoxInfo.btnLText ?? Texts.Of("BTN_CANCEL");

    private string RightText => msgBoxInfo.btnRText ?? Texts.Of("BTN_OK");

    // ---- Elements --------------------------------------------------------------------------------------------

    private void SetButton(string path, bool active, Action action)
    {
        var button = Find<UIButton>(path);
        button.GameObject.SetActive(active);
        button.actionClick = action;
    }

    private void SetText(string path, string text) => Find<Label>(path).Text = text;
}
