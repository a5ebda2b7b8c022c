/*
 * Holds title, content and redirect address for TextInfo of VantkitNoticeInfo, each null until
 * set.
 */
namespace Nimbrel.Vantkit;

/// <summary>The text of a notice.</summary>
public class VantkitNoticeTextInfo : JsonSerializable
{
    [Wire("notice_title")] public string? NoticeTitle { get; set; }

    [Wire("notice_content")] public string? NoticeContent { get; set; }

    [Wire("notice_redirect_url")] public string? NoticeRedirectUrl { get; set; }
}
