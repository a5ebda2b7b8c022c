namespace Nimbrel;

/// <summary>A connection to the publisher's gateway, by TCP and UDP. The gateway can route messages to other servers.</summary>
public interface IConnector
{
    event Action<ConnectorResult>? ConnectEvent;
    event Action<ConnectorResult>? DisconnectEvent;
    event Action<ConnectorResult>? RelayConnectEvent;

    /// <summary>Raised when data has arrived, to be read with <see cref="Read"/>.</summary>
    event Action? RecvedDataEvent;
    event Action? RecvedUDPDataEvent;

    /// <summary>Raised when the gateway has changed to another server, with the id of that server.</summary>
    event Action<ulong>? RouteChangedEvent;
    event Action<ConnectorState, ConnectorResult>? StateChangedEvent;

    /// <summary>Raised when a ping was answered, with its number and the round-trip time in milliseconds.</summary>
    event Action<int, ulong>? PingEvent;

    bool Connected { get; }

    ConnectorResult Initialize(ConnectorInitInfo info);

    /// <param name="clearBuffer">Passed on to the cloud kit; the local stand-in ignores it.</param>
    ConnectorResult Connect(ChannelType channel, string url, bool clearBuffer);

    /// <summary>Connects to one of several addresses, which the kit chooses. Fails if there are none.</summary>
    ConnectorResult Connect(ChannelType channel, List<string>? urls, bool clearBuffer);

    ConnectorResult RelayConnect();

    ConnectorResult Disconnect();

    /// <summary>Sends the first bytes of an array; a negative length stands for all. Returns false without a connection.</summary>
    bool Write(byte[]? data, int len = -1);

    bool WriteUDP(byte[]? data, int len = -1);

    /// <summary>Sends data to another server than the connected one. Returns false without a connection.</summary>
    /// <param name="len">The number of bytes to send from the start of the array; negative for all.</param>
    bool WriteRoute(byte[]? data, int len, RouteInfoBase routeInfo);

    /// <summary>Copies received data into the caller's array. Returns false if there is none, or if the array is too short.</summary>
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
