/*
 * Keeps a gateway for each connector id and turns the connector calls into calls on it. A
 * connector has to be created first: for an unknown id, connecting and disconnecting answer
 * NotInitialized, reading and writing return false, and a ping is ignored. What a gateway reports
 * goes into the answer queue shared with the rest of the kit, and reaches the game at its next
 * update. Received data takes another way: the game fetches it by reading.
 */
namespace Nimbrel.Local;

// The part of the local cloud kit for connections. Each leads to a local gateway that echoes all messages.
public sealed partial class LocalCloudKit
{
    /// <summary>
    /// A plain dictionary without a lock, so calls that use it must not overlap. Entries leave it
    /// in removePlatformObject, where the object's id is also the connector's.
    /// </summary>
    private readonly Dictionary<ulong, LocalGateway> gateways = [];

    public int nimbrel_connector_create(ulong id, int type, bool manualUpdate, bool autoReconnect, int modeMask)
    {
        // Answers go to the connector's own id, while Answer looks up the receiver by class name.
        // Creating an id again replaces its gateway.
        gateways[id] = new LocalGateway((method, arguments) => answers.Enqueue((id, method, arguments)));
        return (int)ErrorCode.Success;
    }

    public int nimbrel_connector_initialize(ulong id, int type, byte[] info) =>
        (int)(new ConnectorInitInfo().Decode(info) ? ErrorCode.Success : ErrorCode.InvalidArgument);

    public int nimbrel_connector_connect(ulong id, int channel, string url, bool clearBuffer) => Ask(id, static gateway => gateway.Connect("OnConnected"));

    public int nimbrel_connector_connectIPs(ulong id, int channel, byte[] urls, bool clearBuffer) => Ask(id, static gateway => gateway.Connect("OnConnected"));

    public int nimbrel_connector_relayconnect(ulong id) => Ask(id, static gateway => gateway.Connect("OnRelayConnectedProc"));

    public int nimbrel_connector_disconnect(ulong id) => Ask(id, static gateway => gateway.Disconnect());

    public bool nimbrel_connector_writeData(ulong id, ReadOnlySpan<byte> data, bool isUdp) => gateways.TryGetValue(id, out var gateway) && gateway.Write(data, isUdp);

    public bool nimbrel_connector_writeRoute(ulong id, ReadOnlySpan<byte> data, int routeType, byte[] route) => nimbrel_connector_writeData(id, data, isUdp: false);

    public bool nimbrel_connector_readData(ulong id, Span<byte> buffer, out int length, bool isUdp)
    {
        // Set first, because an unknown id skips the Read call that would otherwise set it.
        length = 0;
        return gateways.TryGetValue(id, out var gateway) && gateway.Read(buffer, out length, isUdp);
    }

    public void nimbrel_connector_sendPing(ulong id)
    {
        if (gateways.TryGetValue(id, out var gateway) && gateway.IsConnected) gateway.Ping();
    }

    public byte[]? nimbrel_connector_get_connectedInfo(ulong id)
    {
        if (!gateways.TryGetValue(id, out var gateway) || !gateway.IsConnected) return null;
        new ConnectedInfo { currentIP = "127.0.0.1", currentServerID = 1 }.Encode(out byte[]? info);
        return info;
    }

    // No settings needed: the gateway accepts every client, and has one server.

    public void nimbrel_connector_set_authInfo(ulong id, int type, int channel, string appId, string openId, string token, string extInfo)
    {
    }

    public void nimbrel_connector_set_protocol_version(ulong id, int headVersion, int bodyVersion)
    {
    }

    public void nimbrel_connector_set_clientType(ulong id, int type)
    {
    }

    public void nimbrel_connector_setRouteInfo(ulong id, byte[] route)
    {
    }

    public void nimbrel_connector_set_syncInfo(ulong id, int reserve, ReadOnlySpan<byte> data)
    {
    }

    /// <summary>Returns 0: only Android packages have resource ids.</summary>
    public int nimbrel_utils_get_res_id(string name, string type) => 0;

    private int Ask(ulong id, Func<LocalGateway, int> ask) => gateways.TryGetValue(id, out var gateway) ? ask(gateway) : (int)ErrorCode.NotInitialized;
}
