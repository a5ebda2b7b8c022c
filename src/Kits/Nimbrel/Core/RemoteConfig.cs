namespace Nimbrel;

/// <summary>Remote configuration: settings that the publisher can change for running games.</summary>
public sealed class RemoteConfig
{
    private RemoteConfig()
    {
    }

    public static RemoteConfig Instance { get; } = new();

    public int GetInt(string key, int defaultValue) => Nimbrel.Library.tolbase_remoteconfig_GetInt(key, defaultValue);

    public long GetLong(string key, long defaultValue) => Nimbrel.Library.tolbase_remoteconfig_GetLong(key, defaultValue);

    public bool GetBool(string key, bool defaultValue) => Nimbrel.Library.tolbase_remoteconfig_GetBool(key, defaultValue);

    public double GetDouble(string key, double defaultValue) => Nimbrel.Library.tolbase_remoteconfig_GetDouble(key, defaultValue);

    /// <summary>Returns the setting with a key; an empty string if there is none.</summary>
    public string GetString(string key) => Nimbrel.Library.tolbase_remoteconfig_GetString(key) ?? "";
}
