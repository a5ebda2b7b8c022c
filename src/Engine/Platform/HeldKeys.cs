using Engine.Input;

namespace Engine.Platform;

/// <summary>
/// Keeps track of the keys that are held while the window loses the focus, so that they count as held again when it regains the focus. SDL
/// releases all keys when the focus is lost, and later reports neither that they are still held nor their release.
/// </summary>
/// <param name="isDown">Whether a key is physically held, by the system's code of the key. False if the system doesn't tell.</param>
internal sealed class HeldKeys(Func<ushort, bool> isDown)
{
    /// <summary>The system's codes of the held keys, as reported by SDL.</summary>
    private readonly Dictionary<Key, ushort> pressed = [];

    /// <summary>Keys that were held when the window lost the focus.</summary>
    private readonly Dictionary<Key, ushort> suspended = [];

    /// <summary>Keys that count as held again. Their release must be polled.</summary>
    private readonly Dictionary<Key, ushort> resumed = [];

    public void Press(Key key, ushort code)
    {
        pressed[key] = code;
        resumed.Remove(key);
    }

    /// <param name="code">0 if SDL releases the key because the window loses the focus.</param>
    public void Release(Key key, ushort code)
    {
        if (pressed.Remove(key, out ushort known) && code == 0) suspended[key] = known;
    }

    public void LoseFocus()
    {
        foreach (var (key, code) in resumed)
        {
            InputFeed.Release(key);
            suspended[key] = code;
        }

        resumed.Clear();
    }

    /// <summary>Resumes the keys that are still held. They don't count as pressed, since that could trigger an action.</summary>
    public void RegainFocus()
    {
        foreach (var (key, code) in suspended)
        {
            if (pressed.ContainsKey(key) || !isDown(code)) continue;
            InputFeed.Resume(key);
            resumed[key] = code;
        }

        suspended.Clear();
    }

    /// <summary>Releases the resumed keys that are no longer held. Called once a frame.</summary>
    public void Update()
    {
        foreach (var (key, code) in resumed)
        {
            if (isDown(code)) continue;
            InputFeed.Release(key);
            resumed.Remove(key);
        }
    }
}
