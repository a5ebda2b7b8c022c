namespace Nimbrel;

/// <summary>The plugin name of the cloud kit's main library.</summary>
public static class NimbrelCommon
{
    public const string PluginName = "nimbrel";
}

/// <summary>The actions that an <see cref="ActionBufferBase"/> can request.</summary>
public static class ServiceAction
{
    public const int AccountInitialize = 101;
}

/// <summary>The plugin name of the cloud kit's library for network state and remote configuration.</summary>
public static class NimbrelCoreCommon
{
    public const string PluginName = "nimbrelcore";
}
