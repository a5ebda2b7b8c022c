namespace Nimbrel.Vantkit;

/// <summary>Calls of which only one channel knows.</summary>
public static class VantkitExtend
{
    public static event OnVantkitRetEventHandler<VantkitExtendRet>? ExtendRetEvent;

    /// <summary>Gives what the channel says at once; more may come later.</summary>
    public static string? Invoke(string channel, string extendMethodName, string paramsJson) => Vantkit.Ask<string>(
        $"Extend Invoke channel={channel} extendMethodName={extendMethodName} paramsJson={paramsJson}",
        "extendInvokeAdapter", [channel, extendMethodName, paramsJson]);

    internal static void OnExtendRet(string json) => Vantkit.Raise(json, ExtendRetEvent);
}
