namespace Crafts.Landscape;

/// <summary>The type of the ground, which determines what grows there.</summary>
public enum GroundKind
{
    Meadow,
    Path,
    Sand,
    Rock,
    Water,
}
