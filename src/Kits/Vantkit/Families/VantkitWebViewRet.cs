namespace Nimbrel.Vantkit;

/// <summary>An event of a web page: a message from its script, or its closing.</summary>
public class VantkitWebViewRet : VantkitBaseRet
{
    [Wire("msgType")] public int MsgType { get; set; }

    [Wire("msgJsonData")] public string? MsgJsonData { get; set; }

    [Wire("embedProgress")] public float EmbedProgress { get; set; }

    [Wire("embedUrl")] public string? EmbedUrl { get; set; }
}
