namespace KX.Manager;

/// <summary>A server in the account service's directory.</summary>
[Exposed]
public class VantkitServerleft
{
    [Exposed] public string? name;
    [Exposed] public string? ip;
    [Exposed] public int port;

    /// <summary>The number of its place in the directory.</summary>
    [Exposed] public int sid;

    [Exposed] public int state;
    [Exposed] public int date;
    [Exposed] public int tsid;
    [Exposed] public int refer;
    [Exposed] public string? beta;
    [Exposed] public int tag;
    [Exposed] public int attr2;
    [Exposed] public string? userData;
}
