namespace Nimbrel.Vantkit;

/// <summary>Calls operations that only one of the external services in <see cref="VantkitChannel"/> offers.</summary>
public static class VantkitExtend
{
    public static event OnVantkitRetEventHandler<VantkitExtendRet>? ExtendRetEvent;

    /// <summary>
    /// Calls an operation of a channel by its name. Returns the channel's immediate answer, if any; more may follow by
    /// <see cref="ExtendRetEvent"/>.
    /// </summary>
    public static string? Invoke(string channel, string extendMethodName, string paramsJson) => Vantkit.Ask<string>(
        $"Extend Invoke channel={channel} extendMethodName={extendMethodName} paramsJson={paramsJson}",
        "extendInvokeAdapter", [channel, extendMethodName, paramsJson]);

    internal static void OnExtendRet(string json) => Vantkit.Raise(json, ExtendRetEvent);
}
