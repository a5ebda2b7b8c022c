using KX.Manager;

namespace Client.Tests.Resources;

public sealed class DungeonLayoutTests : IDisposable
{
    private const int Height = 34;
    private const int Width = 30;

    public void Dispose() => Scenes.DestroyAll();

    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(3)]
    [InlineData(9)]
    public void Every_room_can_be_reached_through_its_doors(int count)
    {
        var rooms = Enumerable.Range(0, count).Select(i => Room(width: 3 + (i % 3), height: 4 - (i % 2), side: i)).ToArray();
        var dungeon = GenDungeon.Instance;
        dungeon.Init(Height, Width);
        for (int seed = 0; seed < 50; seed++)
        {
            SharedRandom.Seed(seed);
            Assert.True(dungeon.AddFixedRoom(rooms));
            Assert.Equal(new GenDungeon.Cell((Width / 2) - 1, 0, 3, 4), dungeon.cellList[0]);
            Assert.Equal(count, Reach(dungeon, rooms).Count);
        }
    }

    [Fact]
    public void What_finds_no_place_is_told()
    {
        var dungeon = GenDungeon.Instance;
        dungeon.Init(12, 12);
        Assert.False(dungeon.AddFixedRoom([]));
        Assert.False(dungeon.AddFixedRoom([Room(13, 3, 0)]));
        Assert.False(dungeon.AddFixedRoom([.. Enumerable.Range(0, 9).Select(i => Room(4, 4, i))]));
        Assert.Equal(12 * 12, dungeon.tileNames.Length);
    }

    /// <summary>Walks from the first room through doors and along open sides, and collects the rooms on the way.</summary>
    private static HashSet<int> Reach(GenDungeon dungeon, RoomInfo[] rooms)
    {
        HashSet<int> reached = [0];
        var seen = new HashSet<(int X, int Y)>();
        var open = new Queue<(int X, int Y)>(DoorsOf(dungeon, rooms, 0));
        while (open.TryDequeue(out var at))
        {
            if (at.X is < 0 or >= Width || at.Y is < 0 or >= Height || dungeon.tileNames[at.Y, at.X].Length == 0 || !seen.Add(at)) continue;
            string name = dungeon.tileNames[at.Y, at.X];
            Assert.True(name.Length >= 4);
            foreach (var (side, x, y) in ((string, int, int)[])[("N3", 0, 1), ("S3", 0, -1), ("W3", -1, 0), ("E3", 1, 0)])
                if (name.Contains(side)) open.Enqueue((at.X + x, at.Y + y));
            for (int i = 0; i < rooms.Length; i++)
            {
                if (!DoorsOf(dungeon, rooms, i).Contains(at) || !reached.Add(i)) continue;
                foreach (var door in DoorsOf(dungeon, rooms, i)) open.Enqueue(door);
            }
        }

        return reached;
    }

    private static IEnumerable<(int X, int Y)> DoorsOf(GenDungeon dungeon, RoomInfo[] rooms, int index)
    {
        var (cell, room) = (dungeon.cellList[index], rooms[index]);
        if (room.southX > 0) yield return (cell.x + room.southX - 1, cell.y - 1);
        if (room.northX > 0) yield return (cell.x + room.northX - 1, cell.y + cell.h);
        if (room.westZ > 0) yield return (cell.x - 1, cell.y + room.westZ - 1);
        if (room.eastZ > 0) yield return (cell.x + cell.w, cell.y + room.eastZ - 1);
    }

    /// <summary>A room with two doors: one at the back, and one more on some side.</summary>
    private static RoomInfo Room(int width, int height, int side)
    {
        var room = new GameObject("room").AddComponent<RoomInfo>();
        (room.width, room.height, room.northX) = (width, height, 2);
        if (side % 3 == 0) room.eastZ = 1;
        if (side % 3 == 1) room.westZ = height;
        if (side % 3 == 2) room.southX = 1;
        return room;
    }
}
