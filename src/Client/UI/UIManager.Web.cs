using System.Collections;
using KX.Utility;

namespace KX.Manager;

// The part of the interface facade for web requests of scripts.
public partial class UIManager
{
    /// <summary>
    /// Posts JSON over HTTPS, or to this machine, and passes the response body to the callback. The body is empty when there is no response or the
    /// address isn't allowed. An empty address does nothing.
    /// </summary>
    /// <param name="sendData">The JSON text in UTF-8.</param>
    [Exposed]
    public void SendWWWToToken(string url, byte[] sendData, Action<string>? callback) => StartRoutine(PostJson(url, sendData, callback));

    private static IEnumerator PostJson(string url, byte[] data, Action<string>? callback)
    {
        if (string.IsNullOrEmpty(url))
        {
            GameLog.LogWarning("ToWWWBackToken url=null");
            yield break;
        }

        // The data may contain a secret of the player: without encryption, it may only be sent to this machine.
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || !(address.Scheme == Uri.UriSchemeHttps || (address.Scheme == Uri.UriSchemeHttp && address.IsLoopback)))
        {
            GameLog.LogError(TAG, "The request was not sent: its address doesn't use HTTPS.");
            callback?.Invoke("");
            yield break;
        }

        using var call = WebCall.Post(url, data, "application/json").Send();
        yield return call;
        if (call.Error is { } error) GameLog.LogError(TAG, error);
        callback?.Invoke(call.Text);
    }
}
