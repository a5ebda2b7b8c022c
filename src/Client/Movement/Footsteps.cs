namespace KX.Manager;

/// <summary>How steps look and sound on one kind of ground.</summary>
public class Footsteps
{
    public string material = "";
    public string leftFx = "";
    public string rightFx = "";
    public string sound = "";
    public float surface;
}
