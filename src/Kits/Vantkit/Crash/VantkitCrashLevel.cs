namespace Nimbrel.Vantkit;

/// <summary>The minimum severity of the log messages that a crash reporter sends by itself.</summary>
public enum VantkitCrashLevel
{
    FaultraLogLevelSilent,
    FaultraLogLevelError,
    FaultraLogLevelWarn,
    FaultraLogLevelInfo,
    FaultraLogLevelDebug,
    FaultraLogLevelVerbose,
}
