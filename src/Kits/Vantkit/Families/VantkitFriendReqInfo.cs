namespace Nimbrel.Vantkit;

/// <summary>Content that the player shares with a friend, or a request to one.</summary>
public class VantkitFriendReqInfo : JsonSerializable
{
    [Wire("type")] public int Type { get; set; }

    [Wire("user")] public string? User { get; set; }

    [Wire("title")] public string? Title { get; set; }

    [Wire("desc")] public string? Desc { get; set; }

    [Wire("imagePath")] public string? ImagePath { get; set; }

    [Wire("thumbPath")] public string? ThumbPath { get; set; }

    [Wire("mediaPath")] public string? MediaPath { get; set; }

    [Wire("link")] public string? Link { get; set; }

    [Wire("extraJson")] public string? ExtraJson { get; set; }
}
