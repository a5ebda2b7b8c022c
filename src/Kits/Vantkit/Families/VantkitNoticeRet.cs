/*
 * Carries the notices that were requested through VantkitNotice.LoadNoticeData.
 */
namespace Nimbrel.Vantkit;

/// <summary>The requested notices.</summary>
public class VantkitNoticeRet : VantkitBaseRet
{
    [Wire("notice_list")] public List<VantkitNoticeInfo>? NoticeInfoList { get; set; }

    /// <summary>
    /// Compare it with the id that LoadNoticeData returned to match answer and request.
    /// </summary>
    [Wire("reqID")] public string? ReqID { get; set; }
}
