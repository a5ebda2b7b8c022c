namespace Nimbrel.Vantkit;

/// <summary>The agent of the crash kit: it keeps its settings, and reports exceptions that nobody caught.</summary>
public static class FaultraAgent
{
    private static bool isListening;

    public static int Reporter { get; private set; }

    public static int LogLevel { get; private set; }

    public static bool IsDebug { get; private set; }

    /// <summary>The least severe lines that are reported: 0 all, 1 debug, 2 information, 3 warnings, 5 errors, 6 exceptions.</summary>
    public static int AutoReportLevel { get; private set; } = 6;

    public static void ConfigCrashReporter(int type, int logLevel) => (Reporter, LogLevel) = (type, logLevel);

    public static void ConfigDebugMode(bool enable)
    {
        IsDebug = enable;
        Log.Info($"{(enable ? "Enable" : "Disable")} the log message print to console");
    }

    public static void ConfigAutoReportLogLevel(int level) => AutoReportLevel = level;

    public static void EnableExceptionHandler()
    {
        if (isListening)
        {
            Log.Info("FaultraAgent has already been initialized.");
            return;
        }

        isListening = true;
        Log.Info("Only the exception handler of the crash agent is enabled.");
        AppDomain.CurrentDomain.UnhandledException += Report;
    }

    private static void Report(object sender, UnhandledExceptionEventArgs crash)
    {
        var exception = (Exception)crash.ExceptionObject;
        VantkitCrash.ReportException(0, exception.GetType().Name, exception.Message, exception.StackTrace ?? "", []);
    }
}
