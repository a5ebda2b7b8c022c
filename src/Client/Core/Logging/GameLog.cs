using KX.Core;
using EngineLog = Engine.Platform.Log;

namespace KX.Utility;

/// <summary>The log of the game's own code, which can be switched off. Also reports errors from all code to a server.</summary>
public static class GameLog
{
    private const string msgformat = "\r\n\r\n{0}\r\n{1}\r\nVersion:{2}\r\n{3}\r\n{4}\r\n---------------------------------------------------";

    /// <summary>The number of recent errors that are compared with a new one, to report repeated errors once.</summary>
    private const int listMax = 8;

    /// <summary>The maximum number of errors that are reported to the server in one run of the game.</summary>
    private const int MaxNum = 100;

    private static readonly Lock reporting = new();
    private static readonly List<string> lastMsg = [];
    private static int idx;

    private static bool isOn = true;
    private static bool toZuvo;
    private static string sendUrl = "";

    /// <summary>The player's identity, which is sent with each error report.</summary>
    public static string playerInfo { get; set; } = "Unknown player";

    /// <summary>Whether the game's own messages are written to the log. Every assignment is logged.</summary>
    public static bool enabled
    {
        get => isOn;
        set
        {
            EngineLog.Error($"GameLog.enabled==={value}");
            isOn = value;
        }
    }

    /// <summary>Whether errors that any code logs are reported to the server at <see cref="zuvoUrl"/>.</summary>
    public static bool sendToZuvo
    {
        get => toZuvo;
        set
        {
            if (toZuvo == value) return;
            toZuvo = value;
            if (value) EngineLog.Written += Report;
            else EngineLog.Written -= Report;
        }
    }

    /// <summary>The address of the report server. Nothing is reported while it is empty.</summary>
    public static string zuvoUrl { set => sendUrl = value; }

    /// <summary>The device and its operating system on one line, for reports and log files.</summary>
    internal static string systemInfo => $"{Device.Model} # {Device.Name} # {Device.OperatingSystem}";

    public static void InitLog(bool open, bool upmsg, string upurl)
    {
        sendToZuvo = upmsg;
        enabled = open;
        zuvoUrl = upurl;
        if (upmsg) EngineLog.Info(LogTexts.ReportsAreOn);
    }

    // ---- Writing ---------------------------------------------------------------------------------------------

    public static void Log(object? msg) => Log("", Text(msg));

    public static void Log(string tag, string msg)
    {
        if (isOn) EngineLog.Info(msg, tag);
    }

    public static void LogWarning(object? msg) => LogWarning("", msg);

    public static void LogWarning(string tag, object? msg)
    {
        if (isOn) EngineLog.Warning(Text(msg), tag);
    }

    public static void LogError(object? msg) => LogError("", msg);

    public static void LogError(string tag, object? msg)
    {
        if (isOn) EngineLog.Error(Text(msg), tag);
    }

    public static void LogException(Exception exception)
    {
        if (isOn) EngineLog.Exception(exception);
    }

    private static string Text(object? msg) => msg?.ToString() ?? "null";

    // ---- Reporting -------------------------------------------------------------------------------------------

    /// <summary>Sends an error to the report server, with secrets masked. Skips repeated errors and other log entries. Thread-safe.</summary>
    public static void SendLogToZuvo(string condition, string stackTrace, LogLevel t)
    {
        if (sendUrl.Length == 0 || t is LogLevel.Log or LogLevel.Warning || !IsNew(condition)) return;
        string report = string.Format(msgformat, systemInfo, playerInfo, Application.Version, condition, stackTrace);
        var call = WebCall.Post(sendUrl, new WebForm().Add("error_info", Secrets.MaskFields(report)))
            .SetHeader("Content-Type", "application/x-www-form-urlencoded;charset=utf-8");
        call.Completed += static done => EngineLog.Info($"{LogTexts.ErrorReported}{done.Error ?? "success"}");
        call.Send();
    }

    private static void Report(LogEntry entry) => SendLogToZuvo(entry.Message, entry.StackTrace, entry.Level);

    private static bool IsNew(string text)
    {
        lock (reporting)
        {
            if (idx == MaxNum || lastMsg.Contains(text)) return false;
            if (lastMsg.Count < listMax) lastMsg.Add(text);
            else lastMsg[idx % listMax] = text;
            idx++;
            return true;
        }
    }
}
