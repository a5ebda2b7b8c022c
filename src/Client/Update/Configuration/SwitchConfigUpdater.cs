using System.Collections;
using KX.Core;
using KX.Utility;
using Velmora.Manager;

namespace KX.Manager;

/// <summary>Downloads the text with the feature switches for all players, and sends it to the scripts as a message.</summary>
[Exposed]
public class SwitchConfigUpdater
{
    private const float Timeout = 5;

    [Exposed] public static SwitchConfigUpdater instance { get; } = new();

    /// <summary>Starts to download the feature switches. The address is taken from the update configuration; the parameter is ignored.</summary>
    [Exposed] public void StartDownload(string switchConfigURL) => Facade.GetManager<AsyncRequestManager>().StartRoutine(DownloadSwitchConfig(UpdaterHandler.UpdaterConfig.Current.configUrl));

    private static IEnumerator DownloadSwitchConfig(string url)
    {
        using var request = new WebRequest(WebCall.Get(url), Timeout);
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(request);
        if (request.state == WebRequest.RequestState.Success) Facade.instance?.SendMessageCommand("SWITCH_CONFIG_LOAD_SUCCESS", request.text);
    }
}
