namespace Engine.Navigation;

/// <summary>Who is to walk on a navigation mesh, and how finely the ground is looked at.</summary>
[Record]
public sealed class NavigationSettings
{
    /// <summary>The room that a walker keeps to walls and edges.</summary>
    public float AgentRadius = 0.5f;

    public float AgentHeight = 2;

    /// <summary>Ground steeper than this, in degrees, can't be walked on.</summary>
    public float MaxSlope = 60;

    /// <summary>The highest step that a walker takes in its stride.</summary>
    public float StepHeight = 0.4f;

    /// <summary>The side of the squares in which the ground is looked at. Half the radius finds every gap that matters.</summary>
    public float CellSize = 0.25f;

    /// <summary>The mesh is made in tiles of this many cells, so that an obstacle changes only a small part of it.</summary>
    public int TileCells = 128;

    /// <summary>Pieces of ground that hang together with nothing and are smaller than this are left out: the tops of posts and fences.</summary>
    public float SmallestArea = 4;

    internal float TileSize => CellSize * TileCells;
}
