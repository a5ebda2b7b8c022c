using System.Runtime.CompilerServices;

namespace Engine.Navigation.Building;

/// <summary>The places to stand over a square piece of land, and which of them one can walk between.</summary>
internal sealed class FloorField
{
    public const int None = -1;

    /// <summary>How many cells two storeys have to stay apart in one sheet.</summary>
    public const int Clearance = 5;

    /// <summary>Left, ahead, right, back: the way round a cell as its corners run.</summary>
    private static readonly (int X, int Z)[] sides = [(-1, 0), (0, 1), (1, 0), (0, -1)];

    private readonly List<Floor> floors = [];
    private readonly int[] firstOf;
    private readonly bool[] nearStoreys;

    public FloorField(SolidField solids, NavigationSettings settings)
    {
        Side = solids.Side;
        Headroom = settings.AgentHeight;
        firstOf = new int[(Side * Side) + 1];
        var found = new List<(float Floor, float Ceiling)>();
        for (int column = 0; column < Side * Side; column++)
        {
            firstOf[column] = floors.Count;
            found.Clear();
            solids.FindFloors(column, settings.AgentHeight, found);
            foreach (var (height, ceiling) in found) floors.Add(new Floor(column, height, ceiling));
        }

        firstOf[^1] = floors.Count;
        nearStoreys = new bool[Side * Side];
        for (int column = 0; column < Side * Side; column++)
            if (firstOf[column + 1] - firstOf[column] > 1) MarkAround(column);

        // On the steepest ground that can be walked on, neighbouring cells differ by more than a step.
        float climb = MathF.Max(settings.StepHeight, settings.CellSize * MathF.Tan(settings.MaxSlope * Mathx.DegreesToRadians)) + 0.01f;
        Connect(climb, settings.AgentHeight);
        KeepAwayFromEdges(Math.Max(1, (int)MathF.Ceiling((settings.AgentRadius / settings.CellSize) - 0.01f)));
    }

    public int Side { get; }

    /// <summary>What a walker needs above the floor: two storeys are at least so far apart.</summary>
    public float Headroom { get; }

    public int Count => floors.Count;

    /// <summary>There are floors above each other here or close by.</summary>
    public bool IsNearStoreys(int column) => nearStoreys[column];

    public Floor this[int index] => floors[index];

    /// <summary>The floor that one comes to on a side of another, or <see cref="None"/>.</summary>
    public int Neighbour(int floor, int side) => floors[floor].Neighbours[side];

    public static (int X, int Z) Side4(int side) => sides[side];

    private void MarkAround(int column)
    {
        int x = column % Side, z = column / Side;
        int left = Math.Max(0, x - Clearance), right = Math.Min(Side - 1, x + Clearance);
        for (int row = Math.Max(0, z - Clearance); row <= Math.Min(Side - 1, z + Clearance); row++)
            nearStoreys.AsSpan((row * Side) + left, right - left + 1).Fill(true);
    }

    private void Connect(float climb, float height)
    {
        for (int index = 0; index < floors.Count; index++)
        {
            var floor = floors[index];
            int x = floor.Column % Side, z = floor.Column / Side;
            for (int side = 0; side < 4; side++)
            {
                int toX = x + sides[side].X, toZ = z + sides[side].Z;
                floor.Neighbours[side] = (uint)toX < Side && (uint)toZ < Side ? FindReachable(floor, (toZ * Side) + toX, climb, height) : None;
            }

            floors[index] = floor;
        }
    }

    private int FindReachable(in Floor from, int column, float climb, float height)
    {
        int best = None;
        float leastClimb = climb;
        for (int i = firstOf[column]; i < firstOf[column + 1]; i++)
        {
            var to = floors[i];
            float difference = MathF.Abs(to.Height - from.Height);
            float room = MathF.Min(to.Ceiling, from.Ceiling) - MathF.Max(to.Height, from.Height);
            if (difference > leastClimb || room < height) continue;
            leastClimb = difference;
            best = i;
        }

        return best;
    }

    /// <summary>Takes away what lies nearer than some cells to a wall or an edge, also around corners.</summary>
    private void KeepAwayFromEdges(int cells)
    {
        // Measured in halves of a cell: two for a step, three across a corner.
        var distance = new int[floors.Count];
        for (int i = 0; i < floors.Count; i++)
        {
            bool open = true;
            for (int side = 0; side < 4; side++) open &= Neighbour(i, side) != None;
            distance[i] = open ? int.MaxValue / 2 : 0;
        }

        for (int i = 0; i < floors.Count; i++) Spread(distance, i, 0, 3);
        for (int i = floors.Count - 1; i >= 0; i--) Spread(distance, i, 2, 1);

        for (int i = 0; i < floors.Count; i++)
        {
            var floor = floors[i];
            floor.IsFree = distance[i] >= cells * 2;
            for (int side = 0; side < 4; side++)
                if (floor.Neighbours[side] != None && distance[floor.Neighbours[side]] < cells * 2) floor.Neighbours[side] = None;
            floors[i] = floor;
        }
    }

    /// <summary>Takes over the distances of the neighbours that a pass over the field has already seen.</summary>
    private void Spread(int[] distance, int floor, int beside, int across)
    {
        int near = Neighbour(floor, beside);
        if (near != None)
        {
            distance[floor] = Math.Min(distance[floor], distance[near] + 2);
            int corner = Neighbour(near, across);
            if (corner != None) distance[floor] = Math.Min(distance[floor], distance[corner] + 3);
        }

        near = Neighbour(floor, across);
        if (near == None) return;
        distance[floor] = Math.Min(distance[floor], distance[near] + 2);
        int other = Neighbour(near, (beside + 2) % 4);
        if (other != None) distance[floor] = Math.Min(distance[floor], distance[other] + 3);
    }
}

/// <summary>A place to stand, in one column of a field.</summary>
internal struct Floor(int column, float height, float ceiling)
{
    public readonly int Column = column;
    public readonly float Height = height;
    public readonly float Ceiling = ceiling;

    /// <summary>There is room for a walker: no wall or edge is too near.</summary>
    public bool IsFree;

    /// <summary>The floors on its four sides.</summary>
    public FourFloors Neighbours;
}

[InlineArray(4)]
internal struct FourFloors
{
    private int element;
}
