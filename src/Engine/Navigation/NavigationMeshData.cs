namespace Engine.Navigation;

/// <summary>A navigation mesh as it is stored with a scene: flat convex areas, tile by tile, and the heights of the ground below them.</summary>
public sealed class NavigationMeshData : DataAsset
{
    private const int Version = 1;

    public NavigationSettings Settings { get; internal set; } = new();

    internal NavigationTile[] Tiles { get; set; } = [];

    public override long MemoryEstimate => Tiles.Sum(static tile => (tile.Corners.Length * 12L) + tile.Sheets.Sum(static sheet => sheet.Heights.Length * 4L));

    public void Write(Stream stream)
    {
        using var writer = new BinaryWriter(stream, System.Text.Encoding.UTF8, leaveOpen: true);
        writer.Write(Version);
        writer.Write(Settings.AgentRadius);
        writer.Write(Settings.AgentHeight);
        writer.Write(Settings.MaxSlope);
        writer.Write(Settings.StepHeight);
        writer.Write(Settings.CellSize);
        writer.Write(Settings.TileCells);
        writer.Write(Settings.SmallestArea);
        writer.Write(Tiles.Length);
        foreach (var tile in Tiles) tile.Write(writer);
    }

    public static NavigationMeshData Read(Stream stream)
    {
        using var reader = new BinaryReader(stream, System.Text.Encoding.UTF8, leaveOpen: true);
        int version = reader.ReadInt32();
        if (version != Version) throw new InvalidDataException($"A navigation mesh of version {version} can't be read; this is version {Version}.");
        var data = new NavigationMeshData
        {
            Settings = new NavigationSettings
            {
                AgentRadius = reader.ReadSingle(),
                AgentHeight = reader.ReadSingle(),
                MaxSlope = reader.ReadSingle(),
                StepHeight = reader.ReadSingle(),
                CellSize = reader.ReadSingle(),
                TileCells = reader.ReadInt32(),
                SmallestArea = reader.ReadSingle(),
            },
        };

        int count = reader.ReadInt32();
        var tiles = new List<NavigationTile>();
        for (int i = 0; i < count; i++) tiles.Add(NavigationTile.Read(reader));
        data.Tiles = [.. tiles];
        return data;
    }
}

/// <summary>The areas of one square of land.</summary>
internal sealed class NavigationTile
{
    public int X;
    public int Z;

    /// <summary>The corners of all areas, one area after the other, clockwise seen from above.</summary>
    public Vector3[] Corners = [];

    public NavigationArea[] Areas = [];

    public HeightSheet[] Sheets = [];

    public void Write(BinaryWriter writer)
    {
        writer.Write(X);
        writer.Write(Z);
        Blocks.Write<Vector3>(writer, Corners);
        Blocks.Write<NavigationArea>(writer, Areas);
        writer.Write(Sheets.Length);
        foreach (var sheet in Sheets) sheet.Write(writer);
    }

    public static NavigationTile Read(BinaryReader reader)
    {
        var tile = new NavigationTile
        {
            X = reader.ReadInt32(),
            Z = reader.ReadInt32(),
            Corners = Blocks.Read<Vector3>(reader),
            Areas = Blocks.Read<NavigationArea>(reader),
        };
        int count = reader.ReadInt32();
        var sheets = new List<HeightSheet>();
        for (int i = 0; i < count; i++) sheets.Add(HeightSheet.Read(reader));
        tile.Sheets = [.. sheets];
        foreach (var area in tile.Areas)
        {
            if (area.First < 0 || area.Count < 3 || area.First > tile.Corners.Length - area.Count || (uint)area.Sheet >= tile.Sheets.Length)
                throw new InvalidDataException("An area of the navigation mesh points outside its tile.");
        }

        return tile;
    }
}

/// <summary>A convex piece of walkable ground: a run of corners, and the sheet that knows its heights.</summary>
internal record struct NavigationArea(int First, int Count, int Sheet);
