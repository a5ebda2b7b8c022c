using Scripting;

namespace KX.Game;

/// <summary>Stands still for a talk, and turns with the device.</summary>
public sealed class DialogueView : ICameraStep
{
    public bool isInCloseUpDialog { get; set; }

    public void Start(LuaTable? table)
    {
    }

    public void End()
    {
    }

    public bool Take(ref CameraShot shot, in CameraFrame frame) => false;
}
