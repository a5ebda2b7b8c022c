namespace Nimbrel;

/// <summary>The entry point of the cloud kit: initializes it and creates connections to the publisher's gateway.</summary>
public interface INimbrel
{
    static INimbrel Instance { get; } = new Nimbrel();

    Result Initialize(InitializeInfo? info);

    /// <summary>Sets the handler for the kit's log messages, and their minimum severity.</summary>
    void SetLogger(LogPriority priority, Action<LogPriority, string> handler);

    bool SwitchPlugin(string name);

    void SetUserInfo(UserInfo info);

    /// <summary>Creates a connection to the publisher's gateway. The kit has to be initialized before.</summary>
    IConnector CreateConnector(ConnectorType type, bool manualUpdate, bool autoReconnect, bool autoLogin);

    void DestroyConnector(IConnector connector);
}
