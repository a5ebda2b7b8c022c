using EngineLog = Engine.Platform.Log;

namespace Nimbrel.Vantkit;

/// <summary>The log of the account kit. Secrets, such as tokens and passwords, are masked in every line.</summary>
public static class VantkitLog
{
    private const string Prefix = "Vantkit : ";
    private const int SliceLength = 512;

    /// <summary>The minimum severity of the lines that are written.</summary>
    public enum Level
    {
        /// <summary>No minimum: all lines are written.</summary>
        None,
        Log,
        Warning,
        Error,
    }

    private static Level current = Level.Log;

    public static void SetLevel(Level level) => current = level;

    public static void Log(string text)
    {
        if (current <= Level.Log) EngineLog.Info(Prefix + Secrets.MaskFields(text));
    }

    public static void LogWarning(string text)
    {
        if (current <= Level.Warning) EngineLog.Warning(Prefix + Secrets.MaskFields(text));
    }

    public static void LogError(string text)
    {
        if (current <= Level.Error) EngineLog.Error(Prefix + Secrets.MaskFields(text));
    }

    /// <summary>Writes a long text in several lines, whatever the minimum severity.</summary>
    public static void FullLog(string text)
    {
        foreach (char[] slice in Secrets.MaskFields(text).Chunk(SliceLength)) EngineLog.Info(Prefix + new string(slice));
    }

    internal static void LogFailure(string operation, Exception exception) =>
        LogError($"{operation} with unknown error = \n{exception.Message}\n{exception.StackTrace}");
}
