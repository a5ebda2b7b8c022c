using KX.Core;

namespace KX.Manager;

/// <summary>Knows what the ground is made of, and how steps sound on it.</summary>
[Exposed]
public class FootstepsManager : View
{
    public const string OCEAN_MAT = "ocean";

    /// <summary>The ground at a place; null where the scene tells nothing about it, as none does yet.</summary>
    public virtual Footsteps? getFootstepInfo(float x, float z) => null;
}
