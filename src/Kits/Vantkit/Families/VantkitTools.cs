using System.Globalization;
using System.Text.Json;

namespace Nimbrel.Vantkit;

/// <summary>Utilities of the account kit, and access to its configuration.</summary>
public static class VantkitTools
{
    public static event OnVantkitRetEventHandler<VantkitToolsRet>? ToolsRetEvent;
    public static event OnVantkitRetEventHandler<VantkitToolsFreeFlowRet>? ToolsFreeFlowRetEvent;

    /// <param name="extra">Passed on to the account kit.</param>
    public static bool IsAppInstalled(string channel, string extra) =>
        Vantkit.Ask<bool>($"IsAppInstalled channel={channel}", "isAppInstalledAdapter", [channel, extra]);

    public static void OpenDeepLink(string link) => Vantkit.Call($"OpenDeepLink link={link}", "openDeepLinkAdapter", [link]);

    /// <summary>Requests a short link for an address. Returns whether an answer will follow.</summary>
    /// <param name="typeMark">Passed on to the account kit.</param>
    public static bool ConvertShortUrl(string url, string typeMark) =>
        Vantkit.Ask<bool>($"ConvertShortUrl url={url} typeMark={typeMark}", "convertShortUrlAdapter", [url, typeMark]);

    /// <summary>Requests the carrier's terms for free traffic. Returns whether an answer will follow.</summary>
    /// <param name="key">Passed on to the account kit, as is "extra". Masked in the log.</param>
    public static bool GetFreeFlowInfo(string key, string extra) =>
        Vantkit.Ask<bool>($"getFreeFlowInfo key={Secrets.Mask(key)}", "getFreeFlowInfoAdapter", [key, extra]);

    public static void OpenSorquinWebView(string jsonStr) => Vantkit.Call("OpenSorquinWebView", "openSorquinWebViewAdapter", [jsonStr]);

    public static void ReportSorquin(string serialNumber) => Vantkit.Call("ReportSorquin", "reportSorquinAdapter", [serialNumber]);

    public static void ShowRatingAlert() => Vantkit.Call("ShowRatingAlert", "showRatingAlertAdapter");

    // ---- Configuration ---------------------------------------------------------------------------------------

    /// <summary>Returns the id of the store that distributes this build.</summary>
    public static string GetConfigChannel()
    {
        string channel = Vantkit.Ask<string>("", "getConfigChannelAdapter") ?? "";
        VantkitLog.Log($"GetConfigChannel ={channel}");
        return channel;
    }

    /// <summary>Returns a value of the account kit's configuration, or the default if there is none. A boolean is true only for "1".</summary>
    /// <exception cref="FormatException">The value is no number, but the type is numeric.</exception>
    public static T GetConfig<T>(string key, T defValue)
    {
        string? value = Vantkit.Adapter.Call("getConfigAdapter", key) as string;
        Log.Info(Secrets.MaskFields($"GetConfig {key}={value} defValue={defValue} typeof(T)={typeof(T).FullName}"));
        if (string.IsNullOrEmpty(value)) return defValue;
        return typeof(T) == typeof(bool)
            ? (T)(object)(value == "1")
            : (T)Convert.ChangeType(value, typeof(T), CultureInfo.InvariantCulture);
    }

    public static bool UpdateConfig(Dictionary<string, string> configsDic)
    {
        string json = JsonSerializer.Serialize(configsDic);
        return Vantkit.Ask<bool>($"UpdateConfig config = {json}", "updateConfigAdapter", [json]);
    }

    // ----------------------------------------------------------------------------------------------------------

    internal static void OnToolsRet(string json) => Vantkit.Raise(json, ToolsRetEvent);

    internal static void OnToolsFreeFlowRet(string json) => Vantkit.Raise(json, ToolsFreeFlowRetEvent);
}
