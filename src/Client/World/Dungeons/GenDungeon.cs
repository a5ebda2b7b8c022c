namespace KX.Manager;

/// <summary>Generates dungeon layouts on a grid: rooms at random positions, and corridors between them.</summary>
public sealed class GenDungeon
{
    private int width = 7;
    private int height = 7;

    private GenDungeon()
    {
    }

    public static GenDungeon Instance { get; } = new();

    /// <summary>Sets the size of the grid in cells.</summary>
    public void Init(int height, int width) => (this.height, this.width) = (height, width);

    /// <summary>
    /// Generates a layout for the given rooms. Some may remain without a corridor, which is logged. Returns null when there are no rooms or no place
    /// is found for them.
    /// </summary>
    public DungeonLayout? AddFixedRoom(IReadOnlyList<RoomInfo> roomList) => Plan(roomList).LayOut();

    /// <summary>Generates a layout like <see cref="AddFixedRoom"/>, but on another thread, since it may take many attempts.</summary>
    internal Task<DungeonLayout?> AddFixedRoomInBackground(IReadOnlyList<RoomInfo> roomList) => Task.Run(Plan(roomList).LayOut);

    /// <summary>Creates a layout generator for the given rooms. It has its own random seed, so that it can run on another thread.</summary>
    private DungeonPlan Plan(IReadOnlyList<RoomInfo> roomList) => new(height, width, roomList, SharedRandom.Range(0, int.MaxValue));

    /// <summary>The grid cells that a room covers: w columns from column x, and h rows from row y.</summary>
    public readonly record struct Cell(int x, int y, int w, int h)
    {
        public bool Contains(int column, int row) => column >= x && column < x + w && row >= y && row < y + h;
    }
}
