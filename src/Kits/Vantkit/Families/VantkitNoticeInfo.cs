/*
 * Describes one notice in the list of VantkitNoticeRet, with its times, order and content. The
 * content has three places: a text object, a list of pictures and a web address.
 */
namespace Nimbrel.Vantkit;

/// <summary>A notice for the players.</summary>
public class VantkitNoticeInfo : JsonSerializable
{
    [Wire("notice_id")] public int NoticeId { get; set; }

    [Wire("notice_type")] public int NoticeType { get; set; }

    [Wire("notice_group")] public string? NoticeGroup { get; set; }

    [Wire("start_time")] public int BeginTime { get; set; }

    [Wire("end_time")] public int EndTime { get; set; }

    [Wire("update_time")] public int UpdateTime { get; set; }

    [Wire("order")] public int Order { get; set; }

    [Wire("content_type")] public int ContentType { get; set; }

    [Wire("language")] public string? Language { get; set; }

    /// <summary>
    /// May be null, as may PicUrlList and WebUrl, so check the one you need before reading it.
    /// </summary>
    [Wire("notice_text_obj")] public VantkitNoticeTextInfo? TextInfo { get; set; }

    [Wire("notice_pic_list")] public List<VantkitNoticePictureInfo>? PicUrlList { get; set; }

    [Wire("notice_web_url")] public string? WebUrl { get; set; }

    [Wire("extra_data")] public string? ExtraJson { get; set; }
}
