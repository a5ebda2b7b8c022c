namespace Nimbrel;

/// <summary>The way into the cloud kit.</summary>
public interface INimbrel
{
    static INimbrel Instance { get; } = new Nimbrel();

    Result Initialize(InitializeInfo? info);

    /// <summary>Takes who hears what the kit has to say, from a severity on.</summary>
    void SetLogger(LogPriority priority, Action<LogPriority, string> handler);

    bool SwitchPlugin(string name);

    void SetUserInfo(UserInfo info);

    /// <summary>Makes a connection to the publisher's gateway. The kit has to be initialized before.</summary>
    IConnector CreateConnector(ConnectorType type, bool manualUpdate, bool autoReconnect, bool autoLogin);

    void DestroyConnector(IConnector connector);
}
