using System.Reflection;
using System.Text.Json;

namespace Nimbrel.Vantkit;

/// <summary>Starts the crash reporters of the configuration, and passes data for crash reports to the kit.</summary>
public static class VantkitCrash
{
    /// <summary>Raised to get a text for a crash report. Handlers run on the kit's thread, and must not wait for the main one.</summary>
    public static event OnVantkitStringRetEventHandler<VantkitBaseRet>? CrashBaseRetEvent;

    public static void InitCrash() => CallChannels("Init Crash", nameof(InitCrash), "Init");

    public static void SetAutoReportLogLevel(int level)
    {
        VantkitLog.Log($"SetAutoReportLogLevel, level= {level}");
        CallChannels("Set report level", nameof(SetAutoReportLogLevel), nameof(SetAutoReportLogLevel), level);
    }

    public static void LogInfo(VantkitCrashLevel level, string tag, string log) =>
        Vantkit.Call($"LogInfo  level={(int)level} tag={tag} log={log}", "logInfoAdapter", [(int)level, tag, Secrets.MaskFields(log)]);

    public static void SetUserValue(string k, string v) => Vantkit.Call($"SetUserValue  key={k} value={v}", "setUserValueAdapter", [k, v]);

    public static void SetUserId(string userId) => Vantkit.Call($"SetUserId userId = {userId}", "setUserIdAdapter", [userId]);

    public static void ReportException(int type, string exceptionName, string exceptionMsg, string exceptionStack, Dictionary<string, string> extInfo) =>
        Vantkit.Call("", "reportExceptionAdapter",
            [type, exceptionName, Secrets.MaskFields(exceptionMsg), Secrets.MaskFields(exceptionStack), Secrets.MaskFields(JsonSerializer.Serialize(extInfo))]);

    /// <summary>Lets the kit raise <see cref="CrashBaseRetEvent"/> when it reports a crash.</summary>
    public static void SetCrashCallback() => Vantkit.Adapter.Call("hostCrashCallback");

    internal static string OnCrashCallbackData(string json) => Answer(json, nameof(OnCrashCallbackData));

    internal static string OnCrashCallbackMessage(string json) => Answer(json, nameof(OnCrashCallbackMessage));

    private static string Answer(string json, string question)
    {
        VantkitLog.Log($"{question}  json= {json}");
        if (CrashBaseRetEvent is not { } asked)
        {
            VantkitLog.LogError($"No callback for {question} !");
            return "";
        }

        try
        {
            return asked(JsonSerializable.Read<VantkitBaseRet>(json));
        }
        catch (Exception exception)
        {
            VantkitLog.LogError(exception.ToString());
            return "";
        }
    }

    /// <summary>
    /// Calls a static method of every crash channel in the configuration. Each channel is a class, such as <see cref="VantkitFaultraCrash"/>.
    /// Does nothing if crash reports are disabled.
    /// </summary>
    private static void CallChannels(string line, string caller, string operation, params object[] arguments)
    {
        if (!VantkitTools.GetConfig("CRASH_REPORT_ENABLE", false)) return;
        foreach (string channel in VantkitTools.GetConfig("CRASH_REPORT_CHANNEL", VantkitChannel.Faultra).Split(',', StringSplitOptions.RemoveEmptyEntries))
        {
            try
            {
                string name = $"Nimbrel.Vantkit.Vantkit{channel}Crash";
                Log.Info($"{line}, channel= {name}");
                var type = typeof(VantkitCrash).Assembly.GetType(name, throwOnError: true, ignoreCase: true)!;
                if (type.GetMethod(operation, BindingFlags.Public | BindingFlags.Static) is { } method) method.Invoke(null, arguments);
                else VantkitLog.LogError($"cannot get this method, methodName={operation}");
            }
            catch (Exception exception)
            {
                VantkitLog.LogError($"{caller} failed {exception}");
            }
        }
    }
}
