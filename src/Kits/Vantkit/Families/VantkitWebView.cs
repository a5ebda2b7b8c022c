namespace Nimbrel.Vantkit;

/// <summary>Opens web pages, in the game or in the browser, and exchanges messages with their scripts.</summary>
/// <remarks>Calls from a page's script raise the event on the kit's thread, everything else on the main thread.</remarks>
public static class VantkitWebView
{
    public static event OnVantkitRetEventHandler<VantkitWebViewRet>? WebViewRetEvent;

    /// <param name="extraJson">Passed on to the account kit.</param>
    public static void OpenUrl(string url, VantkitWebViewOrientation screenType, bool isFullScreen, bool isUseURLEcode, string extraJson, bool isBrowser) => Vantkit.Call(
        $"OpenUrl url={url} screenType={screenType} isFullScreen={isFullScreen} isUseURLEcode={isUseURLEcode} extraJson={extraJson} isBrowser={isBrowser}",
        "openUrlAdapter", [url, (int)screenType, isFullScreen, isUseURLEcode, extraJson, isBrowser]);

    /// <summary>Opens the publisher's activity centre, a web page.</summary>
    public static void OpenQuilletCenter(
        string gameName, string actChannelId, string zoneId, string platformId, string partitionId, string roleId,
        VantkitWebViewOrientation screenType, string extraJson) => Vantkit.Call(
        $"OpenQuilletCenter gameName={gameName} actChannelId={actChannelId} zoneId={zoneId} platformId={platformId} roleId={roleId} screenType={screenType} extraJson={extraJson}",
        "openQuilletCenterAdapter", [gameName, actChannelId, zoneId, platformId, partitionId, roleId, (int)screenType, extraJson]);

    public static string? GetEncodeUrl(string url) => Vantkit.Ask<string>($"GetEncodeUrl url={url}", "getEncodeUrlAdapter", [url]);

    /// <summary>Passes a call to the script of the open page.</summary>
    public static void CallJS(string jsonJsParam) => Vantkit.Call($"CallJS jsonJsParam={jsonJsParam}", "callJSAdapter", [jsonJsParam]);

    public static void Close() => Vantkit.Call("Close", "closeAdapter");

    internal static void OnWebViewRet(string json) => Vantkit.Raise(json, WebViewRetEvent);
}
