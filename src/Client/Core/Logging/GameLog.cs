using EngineLog = Engine.Platform.Log;

namespace KX.Utility;

/// <summary>What the game's own code writes to the log, as long as it is let through.</summary>
[Exposed]
public static class GameLog
{
    private static bool _enabled = true;

    /// <summary>Whether the game's lines reach the log. Every change leaves a trace there.</summary>
    public static bool enabled
    {
        get => _enabled;
        set
        {
            EngineLog.Error($"GameLog.enabled==={value}");
            _enabled = value;
        }
    }

    public static void Log(object? msg)
    {
        if (_enabled) EngineLog.Info(Text(msg));
    }

    public static void Log(string tag, string msg) => Log(Tagged(tag, msg));

    public static void LogWarning(object? msg)
    {
        if (_enabled) EngineLog.Warning(Text(msg));
    }

    public static void LogWarning(string tag, object? msg) => LogWarning(Tagged(tag, msg));

    public static void LogError(object? msg)
    {
        if (_enabled) EngineLog.Error(Text(msg));
    }

    public static void LogError(string tag, object? msg) => LogError(Tagged(tag, msg));

    public static void LogException(Exception exception)
    {
        if (_enabled) EngineLog.Exception(exception);
    }

    private static string Text(object? msg) => msg?.ToString() ?? "null";

    private static string Tagged(string tag, object? msg) => $"{tag}: {msg}";
}
