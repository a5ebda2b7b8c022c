/*
 * Passes game events to analytics services by way of the account kit. It has no events of its own:
 * Init returns a bool at once, the other methods return nothing.
 */
using System.Text.Json;

namespace Nimbrel.Vantkit;

/// <summary>Reports events of the game to analytics services.</summary>
public static class VantkitReport
{
    public static bool Init(string channel) => Vantkit.Ask<bool>($"Init channel={channel}", "reportInitAdapter", [channel]);

    public static void ReportEvent(string eventName, Dictionary<string, string> paramsDic, string spChannels, bool isRealTime)
    {
        // Serialized once for both log and adapter; one entry "level" with "3" becomes
        // {"level":"3"}.
        string paramsJson = JsonSerializer.Serialize(paramsDic);
        Vantkit.Call(
            $"ReportEvent eventName={eventName} paramsJson={paramsJson} spChannels={spChannels} isRealTime={isRealTime}",
            "reportEventAdapter", [eventName, paramsJson, spChannels, isRealTime]);
    }

    public static void SetPushToken(string pushToken) => Vantkit.Call("SetPushToken", "reportSetPushTokenAdapter", [pushToken]);
}
