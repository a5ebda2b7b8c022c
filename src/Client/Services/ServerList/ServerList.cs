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

    /// <summary>
    /// The id of the server that players are connected to, which differs from <see cref="sid"/> after a merge; 0 if the source of the list doesn't
    /// contain it.
    /// </summary>
    [Exposed] public int tsid;

    /// <summary>How strongly the server is recommended to players. The client neither sets nor reads it.</summary>
    [Exposed] public int refer;

    [Exposed] public string? beta;
}
