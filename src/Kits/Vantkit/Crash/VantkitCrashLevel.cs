namespace Nimbrel.Vantkit;

/// <summary>The severity of a log message for a crash reporter, or the minimum severity that it reports automatically.</summary>
public enum VantkitCrashLevel
{
    FaultraLogLevelSilent,
    FaultraLogLevelError,
    FaultraLogLevelWarn,
    FaultraLogLevelInfo,
    FaultraLogLevelDebug,
    FaultraLogLevelVerbose,
}
