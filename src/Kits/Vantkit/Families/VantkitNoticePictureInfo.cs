/*
 * Describes one picture in PicUrlList of VantkitNoticeInfo; the size is text, while the direction
 * is a number.
 */
namespace Nimbrel.Vantkit;

/// <summary>An image of a notice.</summary>
public class VantkitNoticePictureInfo : JsonSerializable
{
    [Wire("pic_url")] public string? NoticePicUrl { get; set; }

    [Wire("pic_hash")] public string? NoticePicHashcode { get; set; }

    [Wire("pic_title")] public string? NoticePicTitle { get; set; }

    [Wire("pic_size")] public string? NoticePicSize { get; set; }

    [Wire("pic_dir")] public int ScreenDir { get; set; }
}
