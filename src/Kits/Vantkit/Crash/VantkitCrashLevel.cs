namespace Nimbrel.Vantkit;

/// <summary>How much a crash reporter sends by itself.</summary>
public enum VantkitCrashLevel
{
    FaultraLogLevelSilent,
    FaultraLogLevelError,
    FaultraLogLevelWarn,
    FaultraLogLevelInfo,
    FaultraLogLevelDebug,
    FaultraLogLevelVerbose,
}
