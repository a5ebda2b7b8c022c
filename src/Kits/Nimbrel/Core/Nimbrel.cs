using Nimbrel.Local;

namespace Nimbrel;

/// <summary>The cloud kit: a facade over its <see cref="Library"/>.</summary>
public sealed class Nimbrel : INimbrel
{
    private bool isInitialized;

    internal Nimbrel()
    {
    }

    /// <summary>The implementation of the kit: the local stand-in, unless another is set before the start.</summary>
    public static INimbrelLibrary Library { get; set; } = new LocalCloudKit();

    /// <summary>The minimum severity of the cloud kit's log messages, also used by <see cref="Surgel.SurgelConfiguration"/>.</summary>
    public static LogPriority LogLevel { get; private set; } = LogPriority.Error;

    public Result Initialize(InitializeInfo? info)
    {
        ArgumentNullException.ThrowIfNull(info);
        if (!info.Encode(out byte[]? bytes)) return Result.InnerError;
        isInitialized = true;
        return new Result((ErrorCode)Library.nimbrel_init(bytes!));
    }

    public void SetLogger(LogPriority priority, Action<LogPriority, string> handler)
    {
        LogLevel = priority;
        Library.nimbrel_setLogLevel((int)priority);
        Library.nimbrel_setCorvaleLogger((level, text) => handler((LogPriority)level, text));
    }

    public bool SwitchPlugin(string name) => Library.nimbrel_switchplugin(name);

    public void SetUserInfo(UserInfo info)
    {
        if (info.Encode(out byte[]? bytes)) Library.nimbrel_setUserInfo(bytes!);
    }

    public IConnector CreateConnector(ConnectorType type, bool manualUpdate, bool autoReconnect, bool autoLogin) => isInitialized
        ? new NimbrelConnector(type, manualUpdate, autoReconnect, modeMask: autoLogin ? 1 : 0)
        : throw new InvalidOperationException("INimbrel.Instance.Initialize must be called first!");

    public void DestroyConnector(IConnector connector) => CorvaleObjectManager.Instance.Remove((CorvaleObject)connector);
}
