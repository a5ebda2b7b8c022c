namespace KX.Game;

/// <summary>Leads softly from one way of looking to another.</summary>
public sealed class ViewChange : ICameraStep
{
    public bool Take(ref CameraShot shot, in CameraFrame frame) => false;
}
