using Engine.UI;
using Engine.UI.Controls;
using KX.Core;

namespace KX.DevTools;

/// <summary>A stopwatch, to check how long walking a route takes.</summary>
public sealed class FreeWalkTimerCounter : View
{
    private Label textTime = null!;
    private UIButton btnBegin = null!;
    private UIButton btnPause = null!;
    private UIButton btnRecover = null!;
    private UIButton btnReset = null!;
    private bool counting;
    private double passTime;

    /// <summary>Formats a time as hours, minutes and whole seconds, like "01:02:03".</summary>
    public static string Write(double seconds) => $"{(int)seconds / 3600:00}:{(int)seconds / 60 % 60:00}:{(int)seconds % 60:00}";

    protected override void OnFirstFrame()
    {
        textTime = Transform.Find("Time")!.GetComponent<Label>()!;
        btnBegin = Button("Begin", () => SetStatus(isCounting: true, isRunning: true));
        btnPause = Button("Pause", () => SetStatus(isCounting: false, isRunning: true));
        btnRecover = Button("Recover", () => SetStatus(isCounting: true, isRunning: true));
        btnReset = Button("Reset", Reset);
        Reset();
    }

    protected override void OnFrame()
    {
        if (!counting) return;
        passTime += Time.DeltaTime;
        textTime.Text = Write(passTime);
    }

    private UIButton Button(string name, Action action)
    {
        var button = Transform.Find($"ButtonList/{name}Button")!.GetComponent<UIButton>()!;
        button.actionClick = action;
        return button;
    }

    private void Reset()
    {
        passTime = 0;
        textTime.Text = Write(passTime);
        SetStatus(isCounting: false, isRunning: false);
    }

    /// <summary>Sets whether the stopwatch is counting, and updates its buttons.</summary>
    /// <param name="isRunning">True from the start until a reset, even while paused.</param>
    private void SetStatus(bool isCounting, bool isRunning)
    {
        counting = isCounting;
        bool isPaused = isRunning && !isCounting;
        btnBegin.Interactable = !isRunning;
        btnPause.GameObject.SetActive(!isPaused);
        btnPause.Interactable = isCounting;
        btnRecover.GameObject.SetActive(isPaused);
        btnReset.Interactable = isRunning;
    }
}
