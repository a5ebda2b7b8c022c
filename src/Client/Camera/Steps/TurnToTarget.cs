using Scripting;

namespace KX.Game;

/// <summary>Turns until a foe is ahead of the hero.</summary>
public sealed class TurnToTarget : ICameraStep
{
    public void Start(LuaTable? target)
    {
    }

    public void Stop()
    {
    }

    public bool Take(ref CameraShot shot, in CameraFrame frame) => false;
}
