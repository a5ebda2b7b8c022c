namespace Nimbrel;

/// <summary>The main library of the cloud kit.</summary>
public static class NimbrelCommon
{
    public const string PluginName = "nimbrel";
}

/// <summary>The actions that an <see cref="ActionBufferBase"/> can request.</summary>
public static class ServiceAction
{
    public const int AccountInitialize = 101;
}

/// <summary>The library of the cloud kit for network state and remote settings.</summary>
public static class NimbrelCoreCommon
{
    public const string PluginName = "nimbrelcore";
}
