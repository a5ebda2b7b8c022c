namespace KX.Core;

/// <summary>A named message, as commands and views receive it.</summary>
public interface IMessage
{
    string name { get; }

    object? body { get; set; }

    /// <summary>Whether the delivery stops. Set by a view to keep the message from the remaining views.</summary>
    bool handled { get; set; }

    /// <summary>Whether a script sent the message. It is then not delivered to scripts.</summary>
    bool callFromLua { get; set; }
}
