using System.Runtime.CompilerServices;

namespace Engine.Navigation.Building;

/// <summary>The walkable surfaces of a tile and their connections (a compact heightfield).</summary>
internal sealed class CompactHeightfield
{
    public const int None = -1;

    /// <summary>Floors of different storeys within this many cells of each other belong to separate regions.</summary>
    public const int Clearance = 5;

    /// <summary>Offsets to the neighbouring cells: left, ahead, right, back. Clockwise, like the vertices of a cell.</summary>
    private static readonly (int X, int Z)[] sides = [(-1, 0), (0, 1), (1, 0), (0, -1)];

    private readonly List<Floor> floors = [];
    private readonly int[] firstOf;
    private readonly bool[] nearStoreys;

    public CompactHeightfield(VoxelHeightfield solids, NavigationSettings settings)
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

        // On the steepest walkable slope, neighbouring cells differ by more than a step.
        float climb = MathF.Max(settings.StepHeight, settings.CellSize * MathF.Tan(settings.MaxSlope * Mathx.DegreesToRadians)) + 0.01f;
        Connect(climb, settings.AgentHeight);
        Erode(Math.Max(1, (int)MathF.Ceiling((settings.AgentRadius / settings.CellSize) - 0.01f)));
    }

    public int Side { get; }

    /// <summary>The height that an agent needs above the floor, and so the minimum distance between two storeys.</summary>
    public float Headroom { get; }

    public int Count => floors.Count;

    /// <summary>Whether this column, or one up to <see cref="Clearance"/> cells away, has floors above each other.</summary>
    public bool IsNearStoreys(int column) => nearStoreys[column];

    public Floor this[int index] => floors[index];

    /// <summary>Returns the index of the floor that an agent reaches across one side of another floor, or <see cref="None"/>.</summary>
    /// <param name="side">0 to 3: left, ahead, right, back.</param>
    public int Neighbour(int floor, int side) => floors[floor].Neighbours[side];

    public static (int X, int Z) GetOffset(int side) => sides[side];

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

    /// <summary>Shrinks the walkable area by a number of cells along walls and edges, where agents don't fit.</summary>
    private void Erode(int cells)
    {
        // In half cells: 2 for a neighbour, 3 for a diagonal one.
        var distance = new int[floors.Count];
        for (int i = 0; i < floors.Count; i++)
        {
            bool open = true;
            for (int side = 0; side < 4; side++) open &= Neighbour(i, side) != None;
            distance[i] = open ? int.MaxValue / 2 : 0;
        }

        for (int i = 0; i < floors.Count; i++) PropagateDistance(distance, i, 0, 3);
        for (int i = floors.Count - 1; i >= 0; i--) PropagateDistance(distance, i, 2, 1);

        for (int i = 0; i < floors.Count; i++)
        {
            var floor = floors[i];
            floor.IsFree = distance[i] >= cells * 2;
            for (int side = 0; side < 4; side++)
                if (floor.Neighbours[side] != None && distance[floor.Neighbours[side]] < cells * 2) floor.Neighbours[side] = None;
            floors[i] = floor;
        }
    }

    /// <summary>Updates a floor's distance from the nearest edge, using the distances of four neighbours (a step of a distance transform).</summary>
    /// <param name="beside">The side (0 to 3) on which the neighbour in the same row lies.</param>
    /// <param name="across">The side on which the row with the other three neighbours lies.</param>
    private void PropagateDistance(int[] distance, int floor, int beside, int across)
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

/// <summary>A walkable surface in one column of a heightfield.</summary>
internal struct Floor(int column, float height, float ceiling)
{
    public readonly int Column = column;
    public readonly float Height = height;
    public readonly float Ceiling = ceiling;

    /// <summary>Whether an agent fits here: no wall or edge is closer than its radius.</summary>
    public bool IsFree;

    /// <summary>The indices of the floors that an agent reaches across the four sides, or <see cref="CompactHeightfield.None"/>.</summary>
    public FourFloors Neighbours;
}

[InlineArray(4)]
internal struct FourFloors
{
    private int element;
}
