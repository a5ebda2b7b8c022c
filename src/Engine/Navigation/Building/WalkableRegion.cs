namespace Engine.Navigation.Building;

/// <summary>A connected walkable region without overlaps, which can be represented as a flat polygon.</summary>
/// <remarks>Storeys that are close to each other are in separate regions, such as the upper end of a ramp and the ground below it.</remarks>
internal sealed class WalkableRegion
{
    private const int None = CompactHeightfield.None;

    private readonly int[] floorAt;
    private readonly CompactHeightfield field;
    private readonly int margin;
    private readonly float storey;

    private WalkableRegion(CompactHeightfield field, int margin)
    {
        storey = field.Headroom * 0.95f;
        this.field = field;
        this.margin = margin;
        Side = field.Side - (margin * 2);
        floorAt = new int[Side * Side];
        Array.Fill(floorAt, None);
    }

    /// <summary>The number of cells along one side of the tile.</summary>
    public int Side { get; }

    public bool Has(int x, int z) => (uint)x < Side && (uint)z < Side && floorAt[(z * Side) + x] != None;

    public float GetHeight(int x, int z) => field[floorAt[(z * Side) + x]].Height;

    /// <summary>Whether an agent can cross a side of a cell, even into another region or tile.</summary>
    /// <param name="side">0 to 3: left, ahead, right, back.</param>
    public bool IsOpen(int x, int z, int side) => field.Neighbour(floorAt[(z * Side) + x], side) != None;

    /// <summary>Partitions the walkable floors of a field into regions (flood fill).</summary>
    /// <param name="margin">The number of cells on each side of the field that are left out.</param>
    public static List<WalkableRegion> Find(CompactHeightfield field, int margin)
    {
        var sheets = new List<WalkableRegion>();
        var taken = new bool[field.Count];
        var pending = new Queue<int>();
        for (int start = 0; start < field.Count; start++)
        {
            if (taken[start] || !field[start].IsFree || !IsInside(field, start, margin)) continue;
            var sheet = new WalkableRegion(field, margin);
            pending.Enqueue(start);
            while (pending.TryDequeue(out int floor))
            {
                if (taken[floor] || !sheet.TryTake(floor)) continue;
                taken[floor] = true;
                for (int side = 0; side < 4; side++)
                {
                    int next = field.Neighbour(floor, side);
                    if (next != None && !taken[next] && IsInside(field, next, margin)) pending.Enqueue(next);
                }
            }

            sheets.Add(sheet);
        }

        return sheets;
    }

    private bool TryTake(int floor)
    {
        int column = field[floor].Column;
        int x = (column % field.Side) - margin, z = (column / field.Side) - margin;
        ref int place = ref floorAt[(z * Side) + x];
        if (place != None) return false;
        if (field.IsNearStoreys(column) && HasOtherStoreyNear(x, z, field[floor].Height)) return false;
        place = floor;
        return true;
    }

    /// <summary>Whether the region has a floor nearby that is a storey higher or lower. The coarse height grid would blend the two.</summary>
    private bool HasOtherStoreyNear(int x, int z, float height)
    {
        int left = Math.Max(0, x - CompactHeightfield.Clearance), right = Math.Min(Side - 1, x + CompactHeightfield.Clearance);
        for (int row = Math.Max(0, z - CompactHeightfield.Clearance); row <= Math.Min(Side - 1, z + CompactHeightfield.Clearance); row++)
        {
            foreach (int near in floorAt.AsSpan((row * Side) + left, right - left + 1))
                if (near != None && MathF.Abs(field[near].Height - height) >= storey) return true;
        }

        return false;
    }

    private static bool IsInside(CompactHeightfield field, int floor, int margin)
    {
        int column = field[floor].Column;
        int x = (column % field.Side) - margin, z = (column / field.Side) - margin;
        int side = field.Side - (margin * 2);
        return (uint)x < side && (uint)z < side;
    }
}
