namespace KX.Manager;

/// <summary>What the launcher screen shows: a line of text and how far the start has come.</summary>
[Exposed]
public class UpdaterUIModel : UpdaterModel
{
    public InitSceneUIManager? initSceneUIManager { get; set; }

    /// <summary>The main line.</summary>
    [Exposed] public string importentMessage { get; set; } = "";

    /// <summary>0 to 1.</summary>
    [Exposed] public float progress { get; set; }

    [Exposed] public bool luaUpdaterAvailable { get; set; }

    [Exposed] public bool resUpdaterAvailable { get; set; }

    [Exposed]
    public void UpdateLoadingProgress(int curCount, int totalCount, string tips)
    {
        importentMessage = tips;
        progress = Math.Min(1, curCount / (float)totalCount);
    }

    [Exposed]
    public void UpdateSVCProgress(float value)
    {
        importentMessage = "即将开始你的征程，为了战士的荣耀";
        progress = Math.Min(1, value);
    }

    public override void ReportError(UpdaterErrorType errorType, string file, string error) =>
        importentMessage = $"<color=red>{errorType}({file}):{error}</color>\n";
}
