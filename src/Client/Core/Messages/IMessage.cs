namespace KX.Core;

/// <summary>What a command or a view gets to see of a message.</summary>
public interface IMessage
{
    string name { get; }

    object? body { get; set; }

    /// <summary>Set by a view to keep the message from those behind it.</summary>
    bool handled { get; set; }

    /// <summary>Sent by the scripts, which are never told of their own messages.</summary>
    bool callFromLua { get; set; }
}
