/*
 * Polls an UpdaterUIModel once per frame and copies its texts and progress into the controls.
 * OnCreate has to run first, since it looks up the controls that OnFrame and ShowProgress use. It
 * leaves the progress controls hidden until ShowProgress is called. While updaterModel is null, a
 * frame does nothing but MoveImageContent.
 */
using Engine.UI;
using Engine.UI.Controls;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>The launcher screen: the progress of the start, and meanwhile images or a video of the game.</summary>
public partial class InitUIView : UIView
{
    /// <summary>Time constant of the progress bar's smoothing, in seconds.</summary>
    private const float BarTime = 0.15f;

    private Label messageLabel = null!;
    private Label importentMessageLabel = null!;
    private Label precent = null!;
    private Label downloadSpeed = null!;
    private Label downloadTime = null!;
    private Slider progressBar = null!;
    /// <summary>
    /// The percentage now in the label, so that ShowPercent sets the text only on a change; -1
    /// means no text.
    /// </summary>
    private int shownPercent = -1;

    public UpdaterUIModel? updaterModel { get; set; }

    public override void OnCreate()
    {
        messageLabel = Find<Label>("Message");
        importentMessageLabel = Find<Label>("ImportentMessage");
        progressBar = Find<Slider>("ProgressBar");
        precent = Find<Label>("ProgressBar/Precent");
        downloadSpeed = Find<Label>("DownloadSpeed");
        downloadTime = Find<Label>("DownloadTime");
        Find<Label>("VersionLabel").Text = string.Format(Texts.Of("VERSION_TIP"), Application.Version);
        CreatePictures();
        CreateVideo();
        SetProgressVisible(false);
        StartupTelemetry.Send(2);
    }

    public void ShowProgress() => SetProgressVisible(true);

    protected override void OnFrame()
    {
        MoveImageContent();
        if (updaterModel is not { } model) return;
        OfferWebGame(model);
        messageLabel.Text = model.message;
        importentMessageLabel.Text = model.importentMessage;
        downloadTime.Text = model.updateFlag ? model.downloadTimeStr : "";
        downloadSpeed.Text = model.updateFlag ? model.downloadSpeedStr : "";
        // Closes a share of the gap that depends on the elapsed time, not the frame rate: after
        // 0.15 s about 63%, so from 0 towards 0.5 the bar reaches about 0.32.
        progressBar.Value += (model.WholeProgress - progressBar.Value) * (1 - MathF.Exp(-Time.UnscaledDeltaTime / BarTime));
        // The cast cuts off decimals, so 0.999 shows 99%.
        ShowPercent(model.showProcess ? (int)(model.WholeProgress * 100) : -1);
    }

    /// <summary>Shows a percentage on the progress bar, or no text when it is negative.</summary>
    private void ShowPercent(int percent)
    {
        if (percent == shownPercent) return;
        shownPercent = percent;
        precent.Text = percent < 0 ? "" : $"{percent}%";
    }

    private void SetProgressVisible(bool visible)
    {
        // The percentage label is not in the list because it sits under ProgressBar and scales
        // with it.
        var scale = visible ? Vector3.One : Vector3.Zero;
        foreach (var part in (Component[])[progressBar, messageLabel, importentMessageLabel, downloadSpeed, downloadTime]) part.Transform.LocalScale = scale;
    }
}
