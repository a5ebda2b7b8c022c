using Scripting;

namespace KX.Game;

/// <summary>Changes the angle of the lens, or turns, as a script wants it.</summary>
public sealed class Tweens : ICameraStep
{
    public void ChangeFieldOfView(LuaTable? table)
    {
    }

    public void EndFieldOfView()
    {
    }

    public void ChangeYaw(LuaTable? table)
    {
    }

    public void EndYaw()
    {
    }

    public bool Take(ref CameraShot shot, in CameraFrame frame) => false;
}
