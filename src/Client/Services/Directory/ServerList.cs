namespace KX.Manager;

/// <summary>One game server, as the login screen lists it.</summary>
[Exposed]
public class ServerList
{
    [Exposed] public string? name;
    [Exposed] public string? ip;
    [Exposed] public int port;
    [Exposed] public int sid;
    [Exposed] public int state;
    [Exposed] public int date;

    /// <summary>The id of the server that this one was merged into.</summary>
    [Exposed] public int tsid;

    /// <summary>The degree to which the server is recommended to players.</summary>
    [Exposed] public int refer;

    [Exposed] public string? beta;
}
