using System.Runtime.CompilerServices;

namespace KX.Manager;

internal sealed partial class DungeonPlan
{
    private static bool HasDoor(RoomInfo room) => room.southX > 0 || room.northX > 0 || room.westZ > 0 || room.eastZ > 0;

    /// <summary>Digs a corridor between the nearest doors of two rooms. Returns false when there is no path.</summary>
    private bool DigCorridor(int from, int to) => FindDoors(from, to, out var start, out var end) && FillPathBFS(start, end);

    /// <summary>Finds the cells in front of the nearest doors of two rooms. Returns false when one of the rooms has no usable door.</summary>
    private bool FindDoors(int from, int to, out (int X, int Y) start, out (int X, int Y) end)
    {
        (start, end) = (default, default);
        int minDistance = int.MaxValue;
        foreach (var one in DoorsOf(from))
        {
            foreach (var other in DoorsOf(to))
            {
                int distance = Math.Abs(one.X - other.X) + Math.Abs(one.Y - other.Y);
                if (distance >= minDistance) continue;
                (start, end, minDistance) = (one, other, distance);
            }
        }

        return minDistance < int.MaxValue;
    }

    /// <summary>Returns the cells in front of a room's doors. Leaves out those at the edge of the grid, where no corridor could continue.</summary>
    private IEnumerable<(int X, int Y)> DoorsOf(int index)
    {
        var (cell, room) = (cellList[index], rooms[index]);
        (bool Exists, int X, int Y)[] doors =
        [
            (room.southX > 0, cell.x + room.southX - 1, cell.y - 1),
            (room.northX > 0, cell.x + room.northX - 1, cell.y + cell.h),
            (room.westZ > 0, cell.x - 1, cell.y + room.westZ - 1),
            (room.eastZ > 0, cell.x + cell.w, cell.y + room.eastZ - 1),
        ];
        return doors.Where(door => door.Exists && InMap(door.X, door.Y, inner: true)).Select(static door => (door.X, door.Y));
    }

    /// <summary>Digs a corridor along the shortest path between two cells. Returns false when there is no path.</summary>
    /// <remarks>Runs rarely but takes thousands of steps, so it is compiled with all optimizations from the start.</remarks>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    private bool FillPathBFS((int X, int Y) start, (int X, int Y) end)
    {
        // The search goes from the end to the start, so that its links can be followed from the start.
        var next = Grid((X: -1, Y: -1));
        var pathQueue = new Queue<(int X, int Y)>();
        next[end.Y, end.X] = end;
        pathQueue.Enqueue(end);
        while (pathQueue.TryDequeue(out var at) && at != start)
        {
            foreach (var side in directions)
            {
                var (x, y) = (at.X + side.X, at.Y + side.Y);
                if (!InMap(x, y, inner: true) || next[y, x].X >= 0 || ((x, y) != start && !CanHoldCorridor(x, y))) continue;
                next[y, x] = at;
                pathQueue.Enqueue((x, y));
            }
        }

        if (next[start.Y, start.X].X < 0) return false;
        for (var at = start; ; at = next[at.Y, at.X])
        {
            cellColor[at.Y, at.X] = CorridorColor;
            if (at == end) return true;
        }
    }

    /// <summary>
    /// Returns whether a corridor can pass through a cell, not only end there: neither the cell nor its four neighbours may belong to a room.
    /// </summary>
    private bool CanHoldCorridor(int x, int y) =>
        IsOpen(x, y) && IsOpen(x, y + 1) && IsOpen(x, y - 1) && IsOpen(x - 1, y) && IsOpen(x + 1, y);

    private bool IsOpen(int x, int y) => cellColor[y, x] == Empty || cellColor[y, x] == CorridorColor;
}
