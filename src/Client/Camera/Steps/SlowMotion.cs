using Scripting;

namespace KX.Game;

/// <summary>Swings round while time slows.</summary>
public sealed class SlowMotion : ICameraStep
{
    public bool timeScaleMode { get; private set; }

    public void Start(LuaTable? table)
    {
    }

    public bool Take(ref CameraShot shot, in CameraFrame frame) => false;
}
