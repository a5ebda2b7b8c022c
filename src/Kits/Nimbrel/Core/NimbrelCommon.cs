namespace Nimbrel;

/// <summary>The main library of the cloud kit.</summary>
public static class NimbrelCommon
{
    public const string PluginName = "nimbrel";
}
