namespace KX.Utility;

/// <summary>The player's stored settings. Changes are saved shortly afterwards, without a further call.</summary>
[Exposed]
public static class PrefsUtil
{
    [Exposed] public static void SetInt(string key, int value) => StoredSettings.Set(key, value);

    [Exposed] public static int GetInt(string key, int defaultValue) => StoredSettings.GetInt(key, defaultValue);

    /// <summary>Stores a flag as 1 or 0.</summary>
    [Exposed] public static void SetBool(string key, bool value) => SetInt(key, value ? 1 : 0);

    [Exposed] public static bool GetBool(string key, bool defaultValue) => GetInt(key, defaultValue ? 1 : 0) == 1;

    [Exposed] public static void SetFloat(string key, float value) => StoredSettings.Set(key, value);

    [Exposed] public static float GetFloat(string key, float defaultValue) => StoredSettings.GetFloat(key, defaultValue);

    [Exposed] public static void SetString(string key, string? value) => StoredSettings.Set(key, value);

    [Exposed] public static string GetString(string key, string defaultValue) => StoredSettings.GetText(key, defaultValue);

    /// <summary>Stores the public fields and properties of an object, as XML.</summary>
    [Exposed] public static void SetObject(string key, object value, Type type) => SetString(key, ParseUtil.ToXML(value, type));

    [Exposed]
    public static object? GetObject(string key, Type type, object? defaultValue = null)
    {
        string text = GetString(key, "");
        return text.Length == 0 ? defaultValue : ParseUtil.LoadFromXML(text, type);
    }
}
