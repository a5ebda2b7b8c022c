/*
 * Generates dungeon layouts from a few rooms and checks by a search through the corridor tiles
 * which rooms are connected. The generator is a shared instance, so a test first sets the map size
 * with Init and then passes its rooms to AddFixedRoom. Reach walks the resulting tile names, using
 * DoorsOf to get from rooms to corridors and back.
 */
using KX.Manager;

namespace Client.Tests.World;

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
            // A fixed seed per round makes a failing layout repeatable.
            SharedRandom.Seed(seed);
            var layout = dungeon.AddFixedRoom(rooms)!;
            // The first room has a fixed place whatever the seed: x = 30 / 2 - 1 = 14, at the
            // southern edge.
            Assert.Equal(new GenDungeon.Cell((Width / 2) - 1, 0, 3, 4), layout.cellList[0]);
            Assert.Equal(count, Reach(layout, rooms).Count);
        }
    }

    [Theory]
    [InlineData(-1, 2)]
    [InlineData(2, 1)]
    public void A_generated_dungeon_keeps_rooms_without_a_usable_door_and_connects_all_others(int southX, int odd)
    {
        // With side 0 the doors are north and east, so clearing these two leaves the odd room
        // without any.
        var rooms = Enumerable.Range(0, 5).Select(i => Room(4, 4, side: 0)).ToArray();
        (rooms[odd].northX, rooms[odd].eastZ) = (-1, -1);

        // The only door of the first room may lead out of the map.
        if (southX > 0) (rooms[0].northX, rooms[0].eastZ, rooms[0].southX) = (-1, -1, southX);
        GenDungeon.Instance.Init(Height, Width);
        var layout = GenDungeon.Instance.AddFixedRoom(rooms)!;
        Assert.Equal(5, layout.cellList.Count);
        // The search starts at room 4 because room 0 may be cut off: its south door would open at
        // y = -1. That leaves 5 - 2 = 3 rooms, otherwise 5 - 1 = 4.
        Assert.Equal(southX > 0 ? 3 : 4, Reach(layout, rooms, start: 4).Count);
    }

    [Fact]
    public void Rooms_that_do_not_fit_give_no_layout()
    {
        var dungeon = GenDungeon.Instance;
        dungeon.Init(12, 12);
        Assert.Null(dungeon.AddFixedRoom([]));
        Assert.Null(dungeon.AddFixedRoom([Room(13, 3, 0)]));
        // Nine rooms of 4 x 4 would cover all 144 cells of the 12 x 12 map, leaving none for
        // corridors.
        Assert.Null(dungeon.AddFixedRoom([.. Enumerable.Range(0, 9).Select(i => Room(4, 4, i))]));
    }

    /// <summary>Returns the indices of all rooms that can be reached through doors and corridors, including the first one.</summary>
    /// <param name="start">The index of the first room.</param>
    private static HashSet<int> Reach(DungeonLayout dungeon, RoomInfo[] rooms, int start = 0)
    {
        HashSet<int> reached = [start];
        var seen = new HashSet<(int X, int Y)>();
        var open = new Queue<(int X, int Y)>(DoorsOf(dungeon, rooms, start));
        while (open.TryDequeue(out var at))
        {
            // Names are indexed by row first, and an empty one means no corridor. Adding to seen
            // comes last, so a tile is expanded once and the search ends.
            if (at.X is < 0 or >= Width || at.Y is < 0 or >= Height || dungeon.tileNames[at.Y, at.X].Length == 0 || !seen.Add(at)) continue;
            string name = dungeon.tileNames[at.Y, at.X];
            // Two side codes such as N3 take four characters; a tile with a single one would be a
            // dead end.
            Assert.True(name.Length >= 4);
            foreach (var (side, x, y) in ((string, int, int)[])[("N3", 0, 1), ("S3", 0, -1), ("W3", -1, 0), ("E3", 1, 0)])
                if (name.Contains(side)) open.Enqueue((at.X + x, at.Y + y));
            for (int i = 0; i < rooms.Length; i++)
            {
                // A room counts as reached when the search stands in front of one of its doors.
                // Its other doors are then queued, as a player could cross the room.
                if (!DoorsOf(dungeon, rooms, i).Contains(at) || !reached.Add(i)) continue;
                foreach (var door in DoorsOf(dungeon, rooms, i)) open.Enqueue(door);
            }
        }

        return reached;
    }

    /// <summary>
    /// Returns the tiles just outside the doors, not cells of the room. Door positions count from
    /// 1, and 0 or less means no door: in cell (14, 0, 3, 4), northX = 2 gives (15, 4).
    /// </summary>
    private static IEnumerable<(int X, int Y)> DoorsOf(DungeonLayout dungeon, RoomInfo[] rooms, int index)
    {
        var (cell, room) = (dungeon.cellList[index], rooms[index]);
        if (room.southX > 0) yield return (cell.x + room.southX - 1, cell.y - 1);
        if (room.northX > 0) yield return (cell.x + room.northX - 1, cell.y + cell.h);
        if (room.westZ > 0) yield return (cell.x - 1, cell.y + room.westZ - 1);
        if (room.eastZ > 0) yield return (cell.x + cell.w, cell.y + room.eastZ - 1);
    }

    /// <summary>Creates a room with two doors, one of them in the north wall.</summary>
    /// <param name="side">The wall of the other door, modulo 3: 0 east, 1 west, 2 south.</param>
    private static RoomInfo Room(int width, int height, int side)
    {
        var room = new GameObject("room").AddComponent<RoomInfo>();
        (room.width, room.height, room.northX) = (width, height, 2);
        if (side % 3 == 0) room.eastZ = 1;
        // The west door is in the northernmost row, while an east door is in the southernmost.
        if (side % 3 == 1) room.westZ = height;
        if (side % 3 == 2) room.southX = 1;
        return room;
    }
}
