using KX.Utility;
using Nimbrel.Vantkit;
using static Nimbrel.Vantkit.VantkitMethodNameID;

namespace VantkitVelmora;

/// <summary>Opens web pages. When a page is closed, the scripts get the last data that it has sent.</summary>
public sealed class VantkitWebViewModule : VantkitModuleBase
{
    /// <summary>The last data from a page. Set on the kit's thread, read on the main thread.</summary>
    private static volatile string lastStrJsonData = "";

    protected override void RegisterLoginObserver() => VantkitWebView.WebViewRetEvent += OnWebViewRetEvent;

    protected override void UnregisterLoginObserver() => VantkitWebView.WebViewRetEvent -= OnWebViewRetEvent;

    public void OpenUrl(string url, int screenType, bool isFullScreen, bool isUseURLEncode, string extraJson, bool isBrowser) =>
        VantkitWebView.OpenUrl(url, (VantkitWebViewOrientation)screenType, isFullScreen, isUseURLEncode, extraJson, isBrowser);

    public void OpenUrlJsTest(string url) => OpenUrl(url, (int)VantkitWebViewOrientation.Auto, false, true, "", false);

    public string? GetEncodeUrl(string url) => VantkitWebView.GetEncodeUrl(url);

    private void OnWebViewRetEvent(VantkitWebViewRet result)
    {
        GameLog.Log($"OnWebViewRetEvent : {Secrets.MaskFields(result.ToString())}");
        switch (result.MethodNameId)
        {
            case VANTKIT_WEBVIEW_JS_CALL:
                if (!string.IsNullOrEmpty(result.MsgJsonData)) lastStrJsonData = result.MsgJsonData;
                GameLog.Log($"OnWebViewRetEvent lastStrJsonData : {Secrets.MaskFields(lastStrJsonData)}");
                VantkitWebView.CallJS(result.ToString());
                break;
            case VANTKIT_WEBVIEW_CLOSE:
                facade.SendMessageCommand("SDK_VANTKIT_WEB_CLOSE", lastStrJsonData);
                lastStrJsonData = "";
                break;
        }
    }
}
