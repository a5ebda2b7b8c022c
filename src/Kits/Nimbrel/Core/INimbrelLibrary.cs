namespace Nimbrel;

/// <summary>The cloud kit as its libraries offer it, under their own names. Records cross as bytes; a code of 0 is success.</summary>
/// <remarks>All calls come from the main thread. What is answered later arrives there too, while one of the updates runs.</remarks>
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
    /// Takes who gets the answers: the id of an object, the name of its method, and the arguments,
    /// which are a text, a number, a record or a number and a record.
    /// </summary>
    void setCorvaleSendCallback(Action<ulong, string, object[]> callback);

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

    /// <summary>Null when there is no such value.</summary>
    string? tolbase_remoteconfig_GetString(string key);
}
