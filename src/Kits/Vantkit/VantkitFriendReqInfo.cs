namespace Nimbrel.Vantkit;

/// <summary>What the player shares with a friend, or asks of one.</summary>
public class VantkitFriendReqInfo
{
    /// <summary>The kind of a share or message, by the kit's numbers.</summary>
    public int Type { get; set; }

    public string User { get; set; } = "";

    public string Title { get; set; } = "";

    public string Desc { get; set; } = "";

    public string ImagePath { get; set; } = "";

    public string Link { get; set; } = "";

    /// <summary>What only one channel understands.</summary>
    public string ExtraJson { get; set; } = "";
}
