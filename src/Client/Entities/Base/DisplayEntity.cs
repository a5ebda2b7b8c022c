using KX.Core;

namespace KX.Entites;

/// <summary>Something that is shown in the world or in a window of the interface.</summary>
[Exposed]
public class DisplayEntity : View
{
    /// <summary>Carries the entity's place and the direction it faces.</summary>
    [Exposed] public Transform? positionAgent { get; set; }
}
