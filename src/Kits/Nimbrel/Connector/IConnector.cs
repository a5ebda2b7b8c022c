namespace Nimbrel;

/// <summary>A connection to the publisher's gateway, by TCP and UDP. The gateway can lead messages to other servers.</summary>
public interface IConnector
{
    event Action<ConnectorResult>? ConnectEvent;
    event Action<ConnectorResult>? DisconnectEvent;
    event Action<ConnectorResult>? RelayConnectEvent;

    /// <summary>Something has come; <see cref="Read"/> gives it.</summary>
    event Action? RecvedDataEvent;
    event Action? RecvedUDPDataEvent;

    /// <summary>Another server answers now.</summary>
    event Action<ulong>? RouteChangedEvent;
    event Action<ConnectorState, ConnectorResult>? StateChangedEvent;

    /// <summary>The number of a ping, and the milliseconds that it took.</summary>
    event Action<int, ulong>? PingEvent;

    bool Connected { get; }

    ConnectorResult Initialize(ConnectorInitInfo info);

    ConnectorResult Connect(ChannelType channel, string url, bool clearBuffer);

    /// <summary>Tries several addresses.</summary>
    ConnectorResult Connect(ChannelType channel, List<string>? urls, bool clearBuffer);

    ConnectorResult RelayConnect();

    ConnectorResult Disconnect();

    /// <summary>Sends the first bytes of an array, or all of them. False when nobody is connected.</summary>
    bool Write(byte[]? data, int len = -1);

    bool WriteUDP(byte[]? data, int len = -1);

    /// <summary>Sends something to another server than the one that is connected.</summary>
    bool WriteRoute(byte[]? data, int len, RouteInfoBase routeInfo);

    /// <summary>Fills the caller's array with what has come. False when there is nothing.</summary>
    bool Read(byte[] buffer, out int realLength);

    bool ReadUDP(byte[] buffer, out int realLength);

    void SendPing();

    void SetProtocolVersion(int headVersion, int bodyVersion);

    void SetAuthInfo(AuthType type, ChannelType channel, string appId, string openId, string token, string extInfo);

    void SetClientType(ClientType type);

    void SetRouteInfo(RouteInfoBase routeInfo);

    void SetSyncInfo(int reserve, byte[] data, int len = -1);

    bool GetConnectedInfo(ConnectedInfo info);
}

public enum ConnectorType
{
    Vestord = 0,
    Hallond = 1,
    Vestord_NCP = 11,
    Hallond_NCP = 21,
    Hallond_PRT = 22,
    Pexa = 23,
}

public enum ConnectorState
{
    Running = 0,
    Reconnecting = 1,
    Reconnected = 2,
    StayInQueue = 3,
    Error = 4,
}

public enum ClientType
{
    PC = 0,
    Android = 101,
    IOS = 102,
    Mac = 103,
    Win = 104,
    Switch = 110,
    PS = 120,
    Xbox = 130,
}

public enum AuthType
{
    None = 0,
    Cindra = 4101,
}
