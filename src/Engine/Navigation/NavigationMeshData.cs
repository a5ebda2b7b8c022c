using Engine.Assets;

namespace Engine.Navigation;

/// <summary>A navigation mesh as stored with a scene: flat convex areas by tile, and grids of the ground heights.</summary>
public sealed class NavigationMeshData : EngineObject
{
    private const int Version = 1;

    private JoinedTile[]? joined;

    public NavigationSettings Settings { get; internal set; } = new();

    internal NavigationTile[] Tiles { get; init; } = [];

    /// <summary>The tiles with the edges shared between areas, computed on first use.</summary>
    internal JoinedTile[] Joined => joined ??= JoinedTile.Join(this);

    /// <summary>Computes the edges shared between areas in advance, on any thread, and returns this object.</summary>
    internal NavigationMeshData Prepare()
    {
        _ = Joined;
        return this;
    }

    public override long MemoryEstimate => Tiles.Sum(static tile => (tile.Corners.Length * 12L) + tile.HeightGrids.Sum(static sheet => sheet.Heights.Length * 4L));

    public void Write(DataWriter into)
    {
        into.Write(Version);
        into.Write(Settings.AgentRadius);
        into.Write(Settings.AgentHeight);
        into.Write(Settings.MaxSlope);
        into.Write(Settings.StepHeight);
        into.Write(Settings.CellSize);
        into.Write(Settings.TileCells);
        into.Write(Settings.SmallestArea);
        into.WriteCount(Tiles.Length);
        foreach (var tile in Tiles) tile.Write(into);
    }

    public static NavigationMeshData Read(DataReader from)
    {
        int version = from.Read<int>();
        if (version != Version) throw new InvalidDataException($"A navigation mesh of version {version} can't be read; this is version {Version}.");
        var settings = new NavigationSettings
        {
            AgentRadius = from.Read<float>(),
            AgentHeight = from.Read<float>(),
            MaxSlope = from.Read<float>(),
            StepHeight = from.Read<float>(),
            CellSize = from.Read<float>(),
            TileCells = from.Read<int>(),
            SmallestArea = from.Read<float>(),
        };
        var tiles = new NavigationTile[from.ReadLength()];
        for (int i = 0; i < tiles.Length; i++) tiles[i] = NavigationTile.Read(from);
        return new NavigationMeshData { Settings = settings, Tiles = tiles };
    }
}

/// <summary>The areas of one square tile of the navigation mesh.</summary>
internal sealed class NavigationTile
{
    public int X;
    public int Z;

    /// <summary>The vertices of all areas, one area after the other, clockwise seen from above.</summary>
    public Vector3[] Corners = [];

    public NavigationArea[] Areas = [];

    public NavigationHeights[] HeightGrids = [];

    public void Write(DataWriter into)
    {
        into.Write(X);
        into.Write(Z);
        into.WriteBlock<Vector3>(Corners);
        into.WriteBlock<NavigationArea>(Areas);
        into.WriteCount(HeightGrids.Length);
        foreach (var sheet in HeightGrids) sheet.Write(into);
    }

    public static NavigationTile Read(DataReader from)
    {
        var tile = new NavigationTile
        {
            X = from.Read<int>(),
            Z = from.Read<int>(),
            Corners = from.ReadBlock<Vector3>(),
            Areas = from.ReadBlock<NavigationArea>(),
            HeightGrids = new NavigationHeights[from.ReadLength()],
        };
        for (int i = 0; i < tile.HeightGrids.Length; i++) tile.HeightGrids[i] = NavigationHeights.Read(from);
        foreach (var area in tile.Areas)
        {
            if (area.First < 0 || area.Count < 3 || area.First > tile.Corners.Length - area.Count || (uint)area.HeightGrid >= tile.HeightGrids.Length)
                throw new InvalidDataException("An area of the navigation mesh refers to vertices or heights that its tile doesn't have.");
        }

        return tile;
    }
}

/// <summary>A convex walkable polygon: a range of vertices, and the index of its height grid.</summary>
internal record struct NavigationArea(int First, int Count, int HeightGrid);
