using System.Globalization;

namespace Nimbrel;

/// <summary>A connection to the publisher's gateway, managed by the library of the cloud kit.</summary>
public sealed class NimbrelConnector : CorvaleObject, IConnector
{
    private const int DataReceived = 1001, UdpDataReceived = 1002;

    private readonly ConnectorType connectorType;
    private readonly bool manualUpdate, autoReconnect;
    private readonly int modeMask;
    private bool nativeCreated;

    internal NimbrelConnector(ConnectorType connectorType, bool manualUpdate, bool autoReconnect, int modeMask)
    {
        (this.connectorType, this.manualUpdate, this.autoReconnect, this.modeMask) = (connectorType, manualUpdate, autoReconnect, modeMask);
        Reflectible = true;
        init();
    }

    public event Action<ConnectorResult>? ConnectEvent;
    public event Action<ConnectorResult>? DisconnectEvent;
    public event Action<ConnectorResult>? RelayConnectEvent;
    public event Action? RecvedDataEvent;
    public event Action? RecvedUDPDataEvent;
    public event Action<ulong>? RouteChangedEvent;
    public event Action<ConnectorState, ConnectorResult>? StateChangedEvent;
    public event Action<int, ulong>? PingEvent;

    public bool Connected { get; private set; }

    private static INimbrelLibrary Library => Nimbrel.Library;

    // ---- Connecting ------------------------------------------------------------------------------------------

    public ConnectorResult Initialize(ConnectorInitInfo info)
    {
        if (!nativeCreated && Library.nimbrel_connector_create(ObjectId, (int)connectorType, manualUpdate, autoReconnect, modeMask) != 0) return new ConnectorResult(ErrorCode.Unknown);
        nativeCreated = true;
        return info.Encode(out byte[]? bytes) ? Result(Library.nimbrel_connector_initialize(ObjectId, (int)connectorType, bytes!)) : new ConnectorResult(ErrorCode.InvalidArgument);
    }

    public ConnectorResult Connect(ChannelType channel, string url, bool clearBuffer) => Result(Library.nimbrel_connector_connect(ObjectId, (int)channel, url, clearBuffer));

    public ConnectorResult Connect(ChannelType channel, List<string>? urls, bool clearBuffer) =>
        urls is { Count: > 0 } && new StringList { Slist = urls }.Encode(out byte[]? bytes)
            ? Result(Library.nimbrel_connector_connectIPs(ObjectId, (int)channel, bytes!, clearBuffer))
            : new ConnectorResult(ErrorCode.InvalidArgument);

    public ConnectorResult RelayConnect() => Result(Library.nimbrel_connector_relayconnect(ObjectId));

    public ConnectorResult Disconnect() => Result(Library.nimbrel_connector_disconnect(ObjectId));

    // ---- Data ------------------------------------------------------------------------------------------------

    public bool Write(byte[]? data, int len = -1) => Connected && data is not null && Library.nimbrel_connector_writeData(ObjectId, First(data, len), isUdp: false);

    public bool WriteUDP(byte[]? data, int len = -1) => Connected && data is not null && Library.nimbrel_connector_writeData(ObjectId, First(data, len), isUdp: true);

    public bool WriteRoute(byte[]? data, int len, RouteInfoBase routeInfo) =>
        Connected && data is not null && routeInfo.Encode(out byte[]? route) && Library.nimbrel_connector_writeRoute(ObjectId, First(data, len), (int)routeInfo.RouteType, route!);

    public bool Read(byte[] buffer, out int realLength) => Library.nimbrel_connector_readData(ObjectId, buffer, out realLength, isUdp: false) && realLength > 0;

    public bool ReadUDP(byte[] buffer, out int realLength) => Library.nimbrel_connector_readData(ObjectId, buffer, out realLength, isUdp: true) && realLength > 0;

    public void SendPing() => Library.nimbrel_connector_sendPing(ObjectId);

    // ---- Settings for the gateway ----------------------------------------------------------------------------

    public void SetProtocolVersion(int headVersion, int bodyVersion) => Library.nimbrel_connector_set_protocol_version(ObjectId, headVersion, bodyVersion);

    public void SetAuthInfo(AuthType type, ChannelType channel, string appId, string openId, string token, string extInfo) =>
        Library.nimbrel_connector_set_authInfo(ObjectId, (int)type, (int)channel, appId, openId, token, extInfo);

    public void SetClientType(ClientType type) => Library.nimbrel_connector_set_clientType(ObjectId, (int)type);

    public void SetRouteInfo(RouteInfoBase routeInfo)
    {
        if (routeInfo.Encode(out byte[]? bytes)) Library.nimbrel_connector_setRouteInfo(ObjectId, bytes!);
    }

    public void SetSyncInfo(int reserve, byte[] data, int len = -1) => Library.nimbrel_connector_set_syncInfo(ObjectId, reserve, First(data, len));

    public bool GetConnectedInfo(ConnectedInfo info) => info.Decode(Library.nimbrel_connector_get_connectedInfo(ObjectId));

    // ---- Callbacks, which the kit calls by name --------------------------------------------------------------

    private void OnConnected(byte[] record)
    {
        var result = Read(record);
        Connected = result.IsSuccess;
        ConnectEvent?.Invoke(result);
    }

    private void OnRelayConnectedProc(byte[] record)
    {
        var result = Read(record);
        Connected = result.IsSuccess;
        RelayConnectEvent?.Invoke(result);
    }

    private void OnDisconnectProc(byte[] record)
    {
        var result = Read(record);
        if (result.IsSuccess) Connected = false;
        DisconnectEvent?.Invoke(result);
    }

    private void OnStateChangedProc(int state, byte[] record)
    {
        var result = Read(record);
        Connected = (ConnectorState)state == ConnectorState.Reconnected && result.IsSuccess;
        StateChangedEvent?.Invoke((ConnectorState)state, result);
    }

    private void OnRouteChangedProc(string server)
    {
        if (ulong.TryParse(server, CultureInfo.InvariantCulture, out ulong id)) RouteChangedEvent?.Invoke(id);
    }

    private void OnPingProc(string ping)
    {
        if (ping.Split(';') is [var number, var time, ..]) PingEvent?.Invoke(int.Parse(number, CultureInfo.InvariantCulture), ulong.Parse(time, CultureInfo.InvariantCulture));
    }

    private void PerformVoidMethodWithId(int method)
    {
        if (method == DataReceived) RecvedDataEvent?.Invoke();
        else if (method == UdpDataReceived) RecvedUDPDataEvent?.Invoke();
    }

    // ----------------------------------------------------------------------------------------------------------

    private static ConnectorResult Result(int code) => new((ErrorCode)code);

    private static ConnectorResult Read(byte[] record)
    {
        var result = new ConnectorResult();
        return result.Decode(record) ? result : new ConnectorResult(ErrorCode.InvalidArgument);
    }

    private static ReadOnlySpan<byte> First(byte[] data, int len) => len < 0 || len > data.Length ? data : data.AsSpan(0, len);
}
