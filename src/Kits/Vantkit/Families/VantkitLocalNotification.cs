/*
 * Describes a notification for VantkitPush.AddLocalNotification, which turns the object into text
 * by ToString and passes it on with a channel. Fill in the properties before that call, as later
 * changes do not alter the text already made.
 */
namespace Nimbrel.Vantkit;

/// <summary>A local notification, which this device shows without a server.</summary>
public class VantkitLocalNotification : JsonSerializable
{
    /// <summary>
    /// An int that is not set stays 0, so the object cannot tell "not set" from a chosen 0.
    /// </summary>
    [Wire("type")] public int Type { get; set; }

    [Wire("actionType")] public int ActionType { get; set; }

    [Wire("iconType")] public int IconType { get; set; }

    [Wire("lights")] public int Lights { get; set; }

    [Wire("ring")] public int Ring { get; set; }

    [Wire("vibrate")] public int Vibrate { get; set; }

    [Wire("styleID")] public int StyleId { get; set; }

    [Wire("builderID")] public long BuilderId { get; set; }

    [Wire("content")] public string? Content { get; set; }

    [Wire("customContent")] public string? CustomContent { get; set; }

    [Wire("activity")] public string? Activity { get; set; }

    [Wire("packageDownloadUrl")] public string? PackageDownloadUrl { get; set; }

    [Wire("packageName")] public string? PackageName { get; set; }

    [Wire("iconRes")] public string? IconRes { get; set; }

    /// <summary>
    /// Date, Hour and Min are separate strings, and this class neither checks nor combines them.
    /// </summary>
    [Wire("date")] public string? Date { get; set; }

    [Wire("hour")] public string? Hour { get; set; }

    [Wire("intent")] public string? Intent { get; set; }

    [Wire("min")] public string? Min { get; set; }

    [Wire("title")] public string? Title { get; set; }

    [Wire("url")] public string? Url { get; set; }

    [Wire("ringRaw")] public string? RingRaw { get; set; }

    [Wire("smallIcon")] public string? SmallIcon { get; set; }
}
