namespace KX.Manager;

/// <summary>Lays out dungeons on a grid: rooms at random, and corridors between them.</summary>
public sealed class GenDungeon
{
    private int width = 7;
    private int height = 7;

    private GenDungeon()
    {
    }

    public static GenDungeon Instance { get; } = new();

    /// <summary>Sets the size of the grid.</summary>
    public void Init(int height, int width) => (this.height, this.width) = (height, width);

    /// <summary>Lays out a new dungeon of these rooms. Null when that can't be done, which is in the log.</summary>
    public DungeonLayout? AddFixedRoom(IReadOnlyList<RoomInfo> roomList) => Plan(roomList).LayOut();

    /// <summary>Does the same on another thread, since it may take many attempts.</summary>
    internal Task<DungeonLayout?> AddFixedRoomInBackground(IReadOnlyList<RoomInfo> roomList) => Task.Run(Plan(roomList).LayOut);

    /// <summary>The shared random generator belongs to the main thread. One number of it makes a whole dungeon.</summary>
    private DungeonPlan Plan(IReadOnlyList<RoomInfo> roomList) => new(height, width, roomList, SharedRandom.Range(0, int.MaxValue));

    /// <summary>The cells that a room covers.</summary>
    public readonly record struct Cell(int x, int y, int w, int h)
    {
        public bool Contains(int column, int row) => column >= x && column < x + w && row >= y && row < y + h;
    }
}
