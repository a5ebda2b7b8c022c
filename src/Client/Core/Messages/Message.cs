namespace KX.Core;

/// <summary>A named message with its payload: an object, or the raw body of a server packet.</summary>
[Exposed]
public class Message : IMessage
{
    /// <summary>Stands for the size and the id of messages that carry no packet.</summary>
    private const int None = -1;

    private readonly string _name;
    private object? _body;
    private bool _handled;
    private bool _callFromLua;
    private nint _pBody;
    private int _size;
    private int _cmdId;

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
        _name = name;
        _body = body;
        _callFromLua = callFromLua;
        _pBody = ptr;
        _size = bodysize;
        _cmdId = cmdid;
    }

    [Exposed] public virtual string name => _name;

    [Exposed] public virtual object? body { get => _body; set => _body = value; }

    [Exposed] public virtual bool handled { get => _handled; set => _handled = value; }

    [Exposed] public virtual bool callFromLua { get => _callFromLua; set => _callFromLua = value; }

    /// <summary>Where the packet's body starts. Valid while the message is being delivered.</summary>
    [Exposed] public nint pbody { get => _pBody; set => _pBody = value; }

    /// <summary>Bytes of the packet's body, or -1 for a message that is no packet.</summary>
    [Exposed] public int bodySize { get => _size; set => _size = value; }

    [Exposed] public int cmdId { get => _cmdId; set => _cmdId = value; }

    /// <summary>True when the message carries the raw body of a server packet.</summary>
    public bool IsPacket => _size != None;
}
