/*
 * Carries notices from the kit to scripts: VantkitNoticeModule builds one VantkitNoticeData for
 * each notice in an answer, with its text and its pictures as nested objects.
 */
namespace KX.Manager;

/// <summary>A notice to players from the account service.</summary>
[Exposed]
public class VantkitNoticeData
{
    [Exposed] public int noticeID;
    [Exposed] public int noticeType;
    [Exposed] public string? noticeGroup;
    [Exposed] public int beginTime;
    [Exposed] public int endTime;
    [Exposed] public int updateTime;
    [Exposed] public int order;
    [Exposed] public int contentType;
    [Exposed] public string? language;
    /// <summary>
    /// Set by VantkitNoticeModule even for a notice without text; the strings inside are null then.
    /// </summary>
    [Exposed] public VantkitNoticeTextData? textInfo;
    /// <summary>
    /// Empty rather than null when the kit's notice has no picture list, so it can be looped over
    /// directly.
    /// </summary>
    [Exposed] public List<VantkitNoticePictureData> picUrlList = [];
    [Exposed] public string? webUrl;
    [Exposed] public string? extraJson;
}

/// <summary>The text of a notice.</summary>
[Exposed]
public class VantkitNoticeTextData
{
    [Exposed] public string? noticeTitle;
    [Exposed] public string? noticeContent;
    [Exposed] public string? noticeRedirectUrl;
}

/// <summary>An image of a notice.</summary>
[Exposed]
public class VantkitNoticePictureData
{
    [Exposed] public string? noticePicUrl;
    [Exposed] public string? noticePicHashcode;
    [Exposed] public string? noticePicTitle;
    [Exposed] public string? noticePicSize;
    [Exposed] public int screenDir;
}
