namespace Nimbrel.Vantkit;

/// <summary>The crash channel "Faultra": passes its settings to <see cref="FaultraAgent"/>.</summary>
public static class VantkitFaultraCrash
{
    public static void Init()
    {
        FaultraAgent.ConfigCrashReporter(1, 1);
        FaultraAgent.ConfigDebugMode(Vantkit.isDebug);
        FaultraAgent.EnableExceptionHandler();
        VantkitLog.Log("InitCrash of Faultra finished");
    }

    /// <summary>Sets the minimum severity of the log messages that are reported. Unknown values are ignored.</summary>
    /// <param name="level">A value of <see cref="VantkitCrashLevel"/>.</param>
    public static void SetAutoReportLogLevel(int level)
    {
        int severity = (VantkitCrashLevel)level switch
        {
            VantkitCrashLevel.FaultraLogLevelSilent => 6,
            VantkitCrashLevel.FaultraLogLevelError => 5,
            VantkitCrashLevel.FaultraLogLevelWarn => 3,
            VantkitCrashLevel.FaultraLogLevelInfo => 2,
            VantkitCrashLevel.FaultraLogLevelDebug => 1,
            VantkitCrashLevel.FaultraLogLevelVerbose => 0,
            _ => -1,
        };
        if (severity < 0) return;
        FaultraAgent.ConfigAutoReportLogLevel(severity);
        if (level == (int)VantkitCrashLevel.FaultraLogLevelSilent) FaultraAgent.ConfigDebugMode(false);
    }
}
