/*
 * Holds a setting in memory, read through PrefsUtil once at construction with a fallback value,
 * and writes it back under the same key on each Set.
 */
using KX.Utility;

namespace KX.DevTools;

/// <summary>A setting of the developers' window that is saved for later runs.</summary>
public abstract class PlayerPrefsValueT<T>(string key, T value)
{
    protected string key { get; } = key;

    public T value { get; private set; } = value;

    public static implicit operator T(PlayerPrefsValueT<T> stored) => stored.value;

    public void Set(T value)
    {
        // Must come before DoSet, which takes no argument and saves the property; otherwise the
        // previous value would be saved.
        this.value = value;
        DoSet();
    }

    protected abstract void DoSet();
}

public sealed class PlayerPrefsFloat(string key, float otherwise) : PlayerPrefsValueT<float>(key, PrefsUtil.GetFloat(key, otherwise))
{
    protected override void DoSet() => PrefsUtil.SetFloat(key, value);
}

public sealed class PlayerPrefsBool(string key, bool otherwise) : PlayerPrefsValueT<bool>(key, PrefsUtil.GetBool(key, otherwise))
{
    protected override void DoSet() => PrefsUtil.SetBool(key, value);
}
