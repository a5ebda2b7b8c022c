using Nimbrel.Local;

namespace Nimbrel;

/// <summary>The cloud kit itself.</summary>
public sealed class Nimbrel : INimbrel
{
    internal Nimbrel()
    {
    }

    /// <summary>What answers for the kit; the local stand-in until another is set, before the start.</summary>
    public static INimbrelLibrary Library { get; set; } = new LocalCloudKit();

    /// <summary>The severity from which on the kits write into the log.</summary>
    public static LogPriority LogLevel { get; private set; } = LogPriority.Error;

    public Result Initialize(InitializeInfo? info)
    {
        ArgumentNullException.ThrowIfNull(info);
        return info.Encode(out byte[]? bytes) ? new Result((ErrorCode)Library.nimbrel_init(bytes!)) : Result.InnerError;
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
}
