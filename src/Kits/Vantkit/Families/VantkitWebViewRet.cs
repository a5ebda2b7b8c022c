namespace Nimbrel.Vantkit;

/// <summary>An event in a web page.</summary>
public class VantkitWebViewRet : VantkitBaseRet
{
    [Wire("msgType")] public int MsgType { get; set; }

    [Wire("msgJsonData")] public string? MsgJsonData { get; set; }

    [Wire("embedProgress")] public float EmbedProgress { get; set; }

    [Wire("embedUrl")] public string? EmbedUrl { get; set; }
}
