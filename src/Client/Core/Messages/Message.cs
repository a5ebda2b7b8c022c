namespace KX.Core;

/// <summary>A named message with its payload: an object, or the raw body of a server packet.</summary>
[Exposed]
public class Message : IMessage
{
    /// <summary>The size and the command id of a message without a packet.</summary>
    private const int None = -1;

    private readonly string ownName;
    private object? content;
    private bool isHandled;
    private bool isFromScript;
    private nint pBody;
    private int size;
    private int command;

    [Exposed]
    public Message(string name) : this(name, null, false, 0, None, None)
    {
    }

    [Exposed]
    public Message(string name, object? body) : this(name, body, false, 0, None, None)
    {
    }

    [Exposed]
    public Message(string name, int bodysize, int cmdid, nint pbody) : this(name, null, false, pbody, bodysize, cmdid)
    {
    }

    [Exposed]
    public Message(string name, object? body, bool callFromLua, nint ptr, int bodysize, int cmdid)
    {
        ownName = name;
        content = body;
        isFromScript = callFromLua;
        pBody = ptr;
        size = bodysize;
        command = cmdid;
    }

    [Exposed] public virtual string name => ownName;

    [Exposed] public virtual object? body { get => content; set => content = value; }

    [Exposed] public virtual bool handled { get => isHandled; set => isHandled = value; }

    [Exposed] public virtual bool callFromLua { get => isFromScript; set => isFromScript = value; }

    /// <summary>The address of the packet's body. Only valid while the message is being delivered.</summary>
    [Exposed] public nint pbody { get => pBody; set => pBody = value; }

    /// <summary>The size of the packet's body in bytes; -1 for a message without a packet.</summary>
    [Exposed] public int bodySize { get => size; set => size = value; }

    [Exposed] public int cmdId { get => command; set => command = value; }

    /// <summary>Whether the message carries the raw body of a server packet.</summary>
    internal bool IsPacket => size != None;
}
