using System.Text;
using KX.Utility;

namespace KX.Manager;

/// <summary>Lays out a dungeon on a grid: it places rooms at random and digs corridors until each can be reached from every other.</summary>
public sealed partial class GenDungeon
{
    /// <summary>What the cells of the grid hold, beside the numbers of rooms and, above those, the corridors.</summary>
    private const int Empty = -1;
    private const int Margin = -2;

    private const int LayoutAttempts = 100;
    private const int RoomAttempts = 20;

    /// <summary>Where a room's neighbours are: north is up the rows, in the order in which everything looks around.</summary>
    private static readonly (int X, int Y, string Name)[] sides = [(0, 1, "N3"), (0, -1, "S3"), (-1, 0, "W3"), (1, 0, "E3")];

    /// <summary>A dungeon that was left may still be laid out when the next one begins.</summary>
    private readonly Lock turn = new();
    private int width = 7;
    private int height = 7;
    private IReadOnlyList<RoomInfo> rooms = [];
    private Random dice = new();

    private GenDungeon()
    {
    }

    public static GenDungeon Instance { get; } = new();

    /// <summary>The grid by row and column: -1 for nothing, the number of a room, or the number of rooms for a corridor.</summary>
    public int[,] cellColor { get; private set; } = new int[0, 0];

    /// <summary>Where each room has come to lie.</summary>
    public List<Cell> cellList { get; } = [];

    /// <summary>What each cell of a corridor is called after its open sides, "N3E3"; an empty text elsewhere.</summary>
    public string[,] tileNames { get; private set; } = new string[0, 0];

    private int CorridorColor => cellList.Count;

    /// <summary>Sets the size of the grid.</summary>
    public void Init(int height, int width)
    {
        lock (turn) (this.height, this.width) = (height, width);
    }

    /// <summary>Lays out a new dungeon of these rooms. False when that can't be done, which is in the log.</summary>
    public bool AddFixedRoom(IReadOnlyList<RoomInfo> roomList) => LayOut(roomList, NextSeed());

    /// <summary>Does the same on another thread, since it may take many attempts.</summary>
    public Task<bool> AddFixedRoomInBackground(IReadOnlyList<RoomInfo> roomList)
    {
        int seed = NextSeed();
        return Task.Run(() => LayOut(roomList, seed));
    }

    /// <summary>The shared random generator belongs to the main thread. One number of it makes a whole dungeon.</summary>
    private static int NextSeed() => SharedRandom.Range(0, int.MaxValue);

    private bool LayOut(IReadOnlyList<RoomInfo> roomList, int seed)
    {
        using var held = turn.EnterScope();
        rooms = roomList;
        dice = new Random(seed);
        if (roomList.Count == 0)
        {
            GameLog.LogError("room count is 0");
            return false;
        }

        for (int attempt = 0; attempt < LayoutAttempts; attempt++)
        {
            Clear();
            if (!PlaceRooms() || !DigCorridors(LinkRooms())) continue;
            GetSplitCellTileName();
            return true;
        }

        Clear();
        GameLog.LogError($"{roomList.Count} rooms don't find place and ways on {width} × {height} cells.");
        return false;
    }

    public bool InMap(int x, int y, bool inner) => inner
        ? x > 0 && x < width - 1 && y > 0 && y < height - 1
        : x >= 0 && x < width && y >= 0 && y < height;

    public bool IsFixedRoom(int color) => color < rooms.Count;

    private void Clear()
    {
        cellColor = Grid(Empty);
        tileNames = Grid("");
        cellList.Clear();
    }

    // ---- Rooms -----------------------------------------------------------------------------------------------

    /// <summary>The first room stands in the middle of the first row: it is the way in.</summary>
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
            var cell = new Cell(dice.Next(2, Math.Max(width - 2, 2)), dice.Next(2, Math.Max(height - 2, 2)), w, h);
            if (!IsFree(cell)) continue;
            PaintSplitCell(cell);
            return true;
        }

        return false;
    }

    /// <summary>Corridors need room between the rooms and around them.</summary>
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

    // ---- The result ------------------------------------------------------------------------------------------

    /// <summary>Names the cells of corridors after the sides on which one can walk on.</summary>
    private void GetSplitCellTileName()
    {
        LogMap();
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
                if (cellColor[y, x] == CorridorColor) tileNames[y, x] = NameOfTile(x, y);
    }

    private string NameOfTile(int x, int y)
    {
        string name = "";
        foreach (var side in sides)
            if (InMap(x + side.X, y + side.Y, inner: false) && cellColor[y + side.Y, x + side.X] != Empty) name += side.Name;
        return name;
    }

    /// <summary>Prints the layout, the last row on top.</summary>
    private void LogMap()
    {
        var text = new StringBuilder();
        for (int y = height - 1; y >= 0; y--)
        {
            text.Append($"{y,4}");
            for (int x = 0; x < width; x++) text.Append($"{cellColor[y, x],4}");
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

    /// <summary>The cells that a room covers.</summary>
    public readonly record struct Cell(int x, int y, int w, int h)
    {
        public bool Contains(int column, int row) => column >= x && column < x + w && row >= y && row < y + h;
    }
}
