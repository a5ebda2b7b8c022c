namespace Nimbrel;

/// <summary>The main library of the cloud kit.</summary>
public static class NimbrelCommon
{
    public const string PluginName = "nimbrel";
}

/// <summary>What an <see cref="ActionBufferBase"/> asks for.</summary>
public static class ServiceAction
{
    public const int AccountInitialize = 101;
}

/// <summary>The library of the cloud kit that knows the network and the remote settings.</summary>
public static class NimbrelCoreCommon
{
    public const string PluginName = "nimbrelcore";
}
