using KX.Core;
using Scripting;

namespace KX.Game;

/// <summary>Plays the effects that lie over the whole picture.</summary>
public class ScreenEffectView : View
{
    public void Initialize()
    {
    }

    public bool PlayEffect(string key, LuaTable effect) => false;

    public void StopEffect(string key)
    {
    }

    public void KillEffect(string key)
    {
    }
}
