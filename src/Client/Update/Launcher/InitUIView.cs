using Engine.UI;
using Engine.UI.Controls;
using KX.Const;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>The first screen: what the start does, and how far it has come.</summary>
public class InitUIView : UIView
{
    private Label importentMessageLabel = null!;
    private Label precent = null!;
    private Slider progressBar = null!;

    public UpdaterUIModel? updaterModel { get; set; }

    public override void OnCreate()
    {
        importentMessageLabel = Transform.Find("ImportentMessage")!.GetComponent<Label>()!;
        progressBar = Transform.Find("ProgressBar")!.GetComponent<Slider>()!;
        precent = Transform.Find("ProgressBar/Precent")!.GetComponent<Label>()!;
        Transform.Find("VersionLabel")!.GetComponent<Label>()!.Text = PUtil.Format(GameConst.LANGUAGES.GetValueOrDefault("VERSION_TIP", "{0}"), Application.Version);
        SetProgressVisible(false);
    }

    public void ShowProgress() => SetProgressVisible(true);

    protected override void OnFrame()
    {
        if (updaterModel is null) return;
        importentMessageLabel.Text = updaterModel.importentMessage;
        if (progressBar.Value == updaterModel.WholeProgress) return;
        progressBar.Value = updaterModel.WholeProgress;
        precent.Text = $"{(int)(updaterModel.WholeProgress * 100)}%";
    }

    private void SetProgressVisible(bool visible) => progressBar.Transform.LocalScale = visible ? Vector3.One : Vector3.Zero;
}
