namespace Nimbrel;

/// <summary>The functions of the cloud kit's libraries, under their own names. Records are passed as bytes; a code of 0 is success.</summary>
/// <remarks>Called on the main thread only. Asynchronous answers arrive there too, during one of the updates.</remarks>
public interface INimbrelLibrary
{
    // ---- nimbrel: core ---------------------------------------------------------------------------------------

    int nimbrel_init(byte[] info);

    void nimbrel_setLogLevel(int level);

    void nimbrel_setCorvaleLogger(Action<int, string> logger);

    bool nimbrel_switchplugin(string name);

    void nimbrel_setUserInfo(byte[] info);

    void nimbrel_quit();

    void addPlatformObject(ulong id, string className);

    void removePlatformObject(ulong id);

    /// <summary>
    /// Sets the callback for answers. An answer calls a method of an object: the callback gets the object's id, the name of the method and its
    /// arguments. These are a string, a number, a record, or a number and a record.
    /// </summary>
    void setCorvaleSendCallback(Action<ulong, string, object[]> callback);

    /// <summary>Returns the id of a resource in an Android package, 0 if there is none.</summary>
    /// <param name="type">The resource type, such as "drawable".</param>
    int nimbrel_utils_get_res_id(string name, string type);

    // ---- nimbrel: connections, by the ids of their objects ------------------------------------------------------

    int nimbrel_connector_create(ulong id, int type, bool manualUpdate, bool autoReconnect, int modeMask);

    int nimbrel_connector_initialize(ulong id, int type, byte[] info);

    int nimbrel_connector_connect(ulong id, int channel, string url, bool clearBuffer);

    int nimbrel_connector_connectIPs(ulong id, int channel, byte[] urls, bool clearBuffer);

    int nimbrel_connector_relayconnect(ulong id);

    int nimbrel_connector_disconnect(ulong id);

    bool nimbrel_connector_writeData(ulong id, ReadOnlySpan<byte> data, bool isUdp);

    bool nimbrel_connector_writeRoute(ulong id, ReadOnlySpan<byte> data, int routeType, byte[] route);

    bool nimbrel_connector_readData(ulong id, Span<byte> buffer, out int length, bool isUdp);

    void nimbrel_connector_sendPing(ulong id);

    void nimbrel_connector_set_authInfo(ulong id, int type, int channel, string appId, string openId, string token, string extInfo);

    void nimbrel_connector_set_protocol_version(ulong id, int headVersion, int bodyVersion);

    void nimbrel_connector_set_clientType(ulong id, int type);

    void nimbrel_connector_setRouteInfo(ulong id, byte[] route);

    void nimbrel_connector_set_syncInfo(ulong id, int reserve, ReadOnlySpan<byte> data);

    /// <summary>Returns a <see cref="ConnectedInfo"/>; null without a connection.</summary>
    byte[]? nimbrel_connector_get_connectedInfo(ulong id);

    // ---- nimbrel: directory ----------------------------------------------------------------------------------

    bool nimbrel_routlan_initialize(byte[] info);

    void nimbrel_routlan_update();

    bool nimbrel_routlan_isconnected();

    int nimbrel_routlan_queryall();

    int nimbrel_routlan_querytree(int treeId);

    int nimbrel_routlan_queryleaf(int treeId, int leafId);

    // ---- nimbrel: queue --------------------------------------------------------------------------------------

    bool nimbrel_queue_initialize(byte[] info);

    bool nimbrel_queue_join(string zoneId, string queueFlag);

    bool nimbrel_queue_exit();

    void nimbrel_queue_update();

    bool nimbrel_queue_is_service_enabled();

    // ---- nimbrelcore -----------------------------------------------------------------------------------------

    void tolbase_target_host_enable_ui_update();

    void tolbase_target_host_update();

    int tolbase_network_GetNetworkState();

    byte[] tolbase_network_GetDetailNetworkInfo();

    void tolbase_network_SetNetworkChangedCallback(Action<int> callback);

    int tolbase_remoteconfig_GetInt(string key, int defaultValue);

    long tolbase_remoteconfig_GetLong(string key, long defaultValue);

    bool tolbase_remoteconfig_GetBool(string key, bool defaultValue);

    double tolbase_remoteconfig_GetDouble(string key, double defaultValue);

    /// <summary>Returns a setting of the remote configuration; null if there is none with this key.</summary>
    string? tolbase_remoteconfig_GetString(string key);
}
