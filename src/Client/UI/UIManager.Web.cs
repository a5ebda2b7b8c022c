using System.Collections;
using KX.Utility;

namespace KX.Manager;

// What the scripts send to the web.
public partial class UIManager
{
    /// <summary>Posts JSON. The answer is given also when none came, as an empty text; without an address there is none.</summary>
    [Exposed]
    public void SendWWWToToken(string url, byte[] sendData, Action<string>? callback) => StartRoutine(ToWWWBackToken(url, sendData, callback));

    private static IEnumerator ToWWWBackToken(string url, byte[] data, Action<string>? callback)
    {
        if (string.IsNullOrEmpty(url))
        {
            GameLog.LogWarning("ToWWWBackToken url=null");
            yield break;
        }

        // What is sent may be a secret of the player's: only this machine may get it in the clear.
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address) || !(address.Scheme == Uri.UriSchemeHttps || (address.Scheme == Uri.UriSchemeHttp && address.IsLoopback)))
        {
            GameLog.LogError(TAG, "Nothing was sent: the address is not one of https.");
            callback?.Invoke("");
            yield break;
        }

        using var call = WebCall.Post(url, data, "application/json").Send();
        yield return call;
        if (call.Error is { } error) GameLog.LogError(TAG, error);
        callback?.Invoke(call.Text);
    }
}
