namespace Nimbrel.Vantkit;

/// <summary>The severity of a log message for a crash reporter, or the minimum severity of those that it reports by itself.</summary>
public enum VantkitCrashLevel
{
    FaultraLogLevelSilent,
    FaultraLogLevelError,
    FaultraLogLevelWarn,
    FaultraLogLevelInfo,
    FaultraLogLevelDebug,
    FaultraLogLevelVerbose,
}
