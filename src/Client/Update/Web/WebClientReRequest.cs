/*
 * Hands a single download to a WebClientRe created in OnStart, whose FileCompleted event settles
 * the request through End, without polling here.
 */
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>A request that downloads the address <c>path</c> to the file <c>localPath</c>.</summary>
public sealed class WebClientReRequest(string path, string localPath) : AsyncRequest
{
    private const int Timeout = 10000;

    private WebClientRe? www;

    public enum RequestState
    {
        None = 0,
        NotStart = 1,
        Loading = 2,
        Success = 3,
        Error = 4,
    }

    /// <summary>
    /// Converts by number alone, so the values of RequestState must stay in step with those of
    /// CurrentStage.
    /// </summary>
    public RequestState state => (RequestState)CurrentStage;

    public override void OnStart()
    {
        www = new WebClientRe(Timeout);
        // Subscribed before the download starts, so that even an immediate completion reaches End.
        www.FileCompleted += (_, problem) => End(problem);
        www.DownloadFileAsync(path, localPath);
    }

    public override void Dispose()
    {
        base.Dispose();
        // The client is null if OnStart never ran or on a repeated call.
        www?.Dispose();
        www = null;
    }

    /// <summary>
    /// Only null means success; even an empty string is logged and fails the request.
    /// </summary>
    private void End(string? problem)
    {
        if (problem is null)
        {
            Succeed();
            return;
        }

        GameLog.LogError($"UpdateResource res_files_diff_info{LogTexts.DownloadFailed}{path} error {problem}");
        Fail(problem);
    }
}
