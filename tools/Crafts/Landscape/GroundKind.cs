namespace Crafts.Landscape;

/// <summary>What the ground is made of, for whoever wants to grow or stand there.</summary>
public enum GroundKind
{
    Meadow,
    Path,
    Sand,
    Rock,
    Water,
}
