using System.Text;
using KX.Utility;
using Cell = KX.Manager.GenDungeon.Cell;

namespace KX.Manager;

/// <summary>Generates one dungeon layout: places the rooms at random, and connects them by corridors.</summary>
internal sealed partial class DungeonPlan(int height, int width, IReadOnlyList<RoomInfo> rooms, int seed)
{
    /// <summary>The value of an empty grid cell. A room's cells have the index of the room, and corridor cells the number of rooms.</summary>
    private const int Empty = -1;

    /// <summary>The value of the cells around a room while rooms are placed. It keeps other rooms away.</summary>
    private const int Margin = -2;

    private const int LayoutAttempts = 100;
    private const int RoomAttempts = 20;

    /// <summary>
    /// The offsets to the neighbours of a cell, in the order in which searches check them, and the part of a corridor tile's name for an open side.
    /// North is the next higher row.
    /// </summary>
    private static readonly (int X, int Y, string Name)[] directions = [(0, 1, "N3"), (0, -1, "S3"), (-1, 0, "W3"), (1, 0, "E3")];

    private readonly Random random = new(seed);
    private readonly List<Cell> cellList = [];
    private int[,] cellColor = new int[0, 0];

    private int CorridorColor => rooms.Count;

    /// <summary>
    /// Returns a layout in which all rooms with doors are connected. If none is found, returns the one with the most connected rooms, or null when
    /// the rooms never fit into the grid.
    /// </summary>
    public DungeonLayout? LayOut()
    {
        if (rooms.Count == 0)
        {
            GameLog.LogError("room count is 0");
            return null;
        }

        DungeonLayout? best = null;
        List<int> unreached = [];
        int most = Math.Max(1, rooms.Count(HasDoor));
        for (int attempt = 0; attempt < LayoutAttempts && (best is null || rooms.Count - unreached.Count < most); attempt++)
        {
            cellColor = Grid(Empty);
            cellList.Clear();
            if (!PlaceRooms()) continue;
            var disconnected = LinkRooms();
            if (best is not null && disconnected.Count >= unreached.Count) continue;
            best = new DungeonLayout(cellColor, [.. cellList], NameTiles());
            unreached = disconnected;
        }

        if (best is null) GameLog.LogError($"{rooms.Count} dungeon rooms don't fit into a grid of {width} × {height} cells.");
        else if (unreached.Count > 0) GameLog.LogError($"The dungeon has rooms that no corridor reaches: {string.Join(", ", unreached)}.");
        if (best is not null) LogMap(best.cellColor);
        return best;
    }

    private bool InMap(int x, int y, bool inner) => inner
        ? x > 0 && x < width - 1 && y > 0 && y < height - 1
        : x >= 0 && x < width && y >= 0 && y < height;

    // ---- Rooms -----------------------------------------------------------------------------------------------

    /// <summary>Places the rooms: first the entrance, in the middle of the first row. Returns false when no place is found for one.</summary>
    private bool PlaceRooms()
    {
        var first = rooms[0];
        if (first.width > width || first.height > height) return false;
        PaintSplitCell(new Cell((width / 2) - (first.width / 2), 0, first.width, first.height));
        for (int i = 1; i < rooms.Count; i++)
            if (!AddSplitCell(rooms[i].height, rooms[i].width)) return false;

        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
                if (cellColor[y, x] == Margin) cellColor[y, x] = Empty;
        return true;
    }

    private bool AddSplitCell(int h, int w)
    {
        for (int attempt = 0; attempt < RoomAttempts; attempt++)
        {
            var cell = new Cell(random.Next(2, Math.Max(width - 2, 2)), random.Next(2, Math.Max(height - 2, 2)), w, h);
            if (!IsFree(cell)) continue;
            PaintSplitCell(cell);
            return true;
        }

        return false;
    }

    /// <summary>Returns whether there is space for a room: its cells are free, and two more on each side for corridors.</summary>
    private bool IsFree(Cell cell)
    {
        for (int y = cell.y - 2; y < cell.y + cell.h + 2; y++)
            for (int x = cell.x - 2; x < cell.x + cell.w + 2; x++)
                if (!InMap(x, y, inner: false) || cellColor[y, x] != Empty) return false;
        return true;
    }

    private void PaintSplitCell(Cell cell)
    {
        for (int y = Math.Max(cell.y - 1, 0); y <= Math.Min(cell.y + cell.h, height - 1); y++)
            for (int x = Math.Max(cell.x - 1, 0); x <= Math.Min(cell.x + cell.w, width - 1); x++)
                cellColor[y, x] = cell.Contains(x, y) ? cellList.Count : Margin;
        cellList.Add(cell);
    }

    // ---- Tiles and log ---------------------------------------------------------------------------------------

    /// <summary>Returns the tile name of each corridor cell, which lists its open sides: "N3E3" is open to the north and east.</summary>
    private string[,] NameTiles()
    {
        var names = Grid("");
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
                if (cellColor[y, x] == CorridorColor) names[y, x] = NameOfTile(x, y);
        return names;
    }

    private string NameOfTile(int x, int y)
    {
        string name = "";
        foreach (var side in directions)
            if (InMap(x + side.X, y + side.Y, inner: false) && cellColor[y + side.Y, x + side.X] != Empty) name += side.Name;
        return name;
    }

    /// <summary>Logs a layout's <see cref="DungeonLayout.cellColor"/>, with the last row on top.</summary>
    private void LogMap(int[,] colors)
    {
        var text = new StringBuilder();
        for (int y = height - 1; y >= 0; y--)
        {
            text.Append($"{y,4}");
            for (int x = 0; x < width; x++) text.Append($"{colors[y, x],4}");
            text.Append('\n');
        }

        text.Append("    ");
        for (int x = 0; x < width; x++) text.Append($"{x,4}");
        GameLog.Log(text.Append('\n').ToString());
    }

    private T[,] Grid<T>(T value)
    {
        var grid = new T[height, width];
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++) grid[y, x] = value;
        return grid;
    }
}
