namespace Nimbrel.Vantkit;

/// <summary>Downloads the publisher's notices for the players.</summary>
public static class VantkitNotice
{
    public static event OnVantkitRetEventHandler<VantkitNoticeRet>? NoticeRetEvent;

    /// <summary>Requests notices. Returns the id of the request, which its answer repeats; null on failure.</summary>
    /// <param name="extraJson">Passed on to the account kit.</param>
    public static string? LoadNoticeData(string noticeGroup, string language, int region, string partition, string extraJson) => Vantkit.Ask<string>(
        $"LoadNoticeData noticeGroup={noticeGroup} language={language} region={region} partition={partition} extraJson={extraJson}",
        "loadNoticeDataAdapter", [noticeGroup, language, region, partition, extraJson]);

    internal static void OnNoticeRet(string json) => Vantkit.Raise(json, NoticeRetEvent);
}
