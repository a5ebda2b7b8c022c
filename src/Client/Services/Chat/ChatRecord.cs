using System.ComponentModel.DataAnnotations;
using System.ComponentModel.DataAnnotations.Schema;

namespace SQliteUtils;

/// <summary>A chat message in the history: a table row, with a column for each property.</summary>
[Exposed]
public class ChatRecord
{
    [Exposed]
    public ChatRecord()
    {
    }

    [Exposed, Key, DatabaseGenerated(DatabaseGeneratedOption.Identity)] public int id { get; set; }

    /// <summary>The id of the player whose history contains the message.</summary>
    [Exposed] public long mygbId { get; set; }

    // ---- The message -----------------------------------------------------------------------------------------

    /// <summary>The id of the sender.</summary>
    [Exposed] public long gbId { get; set; }

    [Exposed] public int channelType { get; set; }

    /// <summary>The id of the channel or player that the message was sent to.</summary>
    [Exposed] public long channelID { get; set; }

    [Exposed] public string? rolename { get; set; }

    [Exposed] public int school { get; set; }

    [Exposed] public int headFrame { get; set; }

    [Exposed] public string? text { get; set; }

    [Exposed] public string? voiceText { get; set; }

    [Exposed] public long time { get; set; }

    // ---- The sender at that time -----------------------------------------------------------------------------

    [Exposed] public int vip { get; set; }

    [Exposed] public int level { get; set; }

    [Exposed] public int serverId { get; set; }

    [Exposed] public int careerLevel { get; set; }

    [Exposed] public int topLevel { get; set; }

    [Exposed] public int hunterLevel { get; set; }

    [Exposed] public int warGodBlessId { get; set; }

    [Exposed]
    public override string ToString() =>
        $"[ChatRecord: Id={id}, mygbId ={mygbId} gbId={gbId}, channelType={channelType}, channelID={channelID}, "
        + $"rolename={rolename}, school={school}, headFrame={headFrame}, text={text}, voiceText={voiceText}, time={time}, "
        + $"vip={vip}, level={level}, serverId={serverId}, careerLevel={careerLevel}, topLevel={topLevel}, "
        + $"hunterLevel={hunterLevel}, warGodBlessId={warGodBlessId}]";
}
