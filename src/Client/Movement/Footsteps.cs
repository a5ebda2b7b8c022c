namespace KX.Manager;

/// <summary>The effects and the sound of footsteps on one material.</summary>
public class Footsteps
{
    public string material = "";
    public string leftFx = "";
    public string rightFx = "";
    public string sound = "";
    public float surface;
}
