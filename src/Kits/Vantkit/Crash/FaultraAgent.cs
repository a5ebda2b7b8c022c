namespace Nimbrel.Vantkit;

/// <summary>The crash reporter: reports unhandled exceptions, and log messages from a severity on.</summary>
public static class FaultraAgent
{
    private const int Exceptions = 6;

    private static bool isListening;

    /// <summary>The minimum severity of the reported log messages: 0 all, 3 warnings, 5 errors, 6 exceptions.</summary>
    private static int autoReportLevel = Exceptions;

    /// <summary>Whether this thread is sending a report. Prevents recursion: a report that fails is logged, and must not be reported again.</summary>
    [ThreadStatic]
    private static bool isReporting;

    /// <summary>The type of the crash reporter, and the level of its own log. Only stored.</summary>
    public static (int Type, int LogLevel) Reporter { get; private set; }

    public static void ConfigCrashReporter(int type, int logLevel) => Reporter = (type, logLevel);

    public static void ConfigDebugMode(bool enable) => Log.Info($"{(enable ? "Enable" : "Disable")} the log message print to console");

    public static void ConfigAutoReportLogLevel(int level) => autoReportLevel = level;

    public static void EnableExceptionHandler()
    {
        if (isListening)
        {
            Log.Info("FaultraAgent has already been initialized.");
            return;
        }

        isListening = true;
        Log.Info("Only the exception handler of the crash agent is enabled.");
        AppDomain.CurrentDomain.UnhandledException += static (_, crash) => Report(crash.ExceptionObject.GetType().Name, $"{crash.ExceptionObject}", "");
        Log.Written += static entry =>
        {
            if (SeverityOf(entry.Level) >= autoReportLevel) Report($"{entry.Level}", entry.Message, entry.StackTrace);
        };
    }

    private static int SeverityOf(LogLevel level) => level switch
    {
        LogLevel.Log => 0,
        LogLevel.Warning => 3,
        LogLevel.Exception => Exceptions,
        _ => 5,
    };

    private static void Report(string name, string message, string stackTrace)
    {
        if (isReporting) return;
        isReporting = true;
        VantkitCrash.ReportException(0, name, message, stackTrace, []);
        isReporting = false;
    }
}
