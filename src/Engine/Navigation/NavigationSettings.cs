namespace Engine.Navigation;

/// <summary>The agent dimensions that a navigation mesh is built for, and its resolution.</summary>
[Record]
public sealed class NavigationSettings
{
    /// <summary>The distance that agents keep from walls and edges.</summary>
    public float AgentRadius = 0.5f;

    public float AgentHeight = 2;

    /// <summary>The steepest walkable slope, in degrees.</summary>
    public float MaxSlope = 60;

    /// <summary>Maximum height of a step that agents climb.</summary>
    public float StepHeight = 0.4f;

    /// <summary>The horizontal side length of a voxel cell. Half of <see cref="AgentRadius"/> is precise enough.</summary>
    public float CellSize = 0.25f;

    /// <summary>The number of cells along one side of a tile. An obstacle changes only the tiles it touches.</summary>
    public int TileCells = 128;

    /// <summary>The minimum size of a connected component, in square units. Smaller ones are left out: the tops of posts and fences.</summary>
    public float SmallestArea = 4;

    internal float TileSize => CellSize * TileCells;
}
