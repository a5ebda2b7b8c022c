/*
 * Times an A* search in which this class itself supplies the rules: AStar.Search calls back into
 * it for costs, walls and the goal. Build lays the walls from a fixed seed.
 */
using BenchmarkDotNet.Attributes;
using Framework;

/// <summary>A* pathfinding on a grid of 256 by 256 cells, a quarter of them walls, from corner to corner.</summary>
[MemoryDiagnoser]
public class GridBenchmarks : AStarMethod
{
    private const int Size = 256;
    private static readonly Point2 goal = new(Size - 1, Size - 1);
    private readonly bool[] walls = new bool[Size * Size];

    [GlobalSetup]
    public void Build()
    {
        var random = new Random(5);
        // Leaves out the first and last cell, the start and the goal, so neither can be a wall.
        for (int i = 1; i < walls.Length - 1; i++) walls[i] = random.Next(4) == 0;
        // Stops here if there is no path, as the benchmark would otherwise time a failed search.
        if (!FindWay()) throw new InvalidOperationException("The field has no way through.");
    }

    [Benchmark]
    public bool FindWay() => AStar.Search(default, out _, this);

    /// <summary>
    /// 14 approximates 10 times the square root of 2.
    /// </summary>
    public int GetG(Point2 point, Direction8 direction) => Direction8Utility.IsDiagonal(direction) ? 14 : 10;

    public int GetH(Point2 point)
    {
        int x = Math.Abs(goal.X - point.X), y = Math.Abs(goal.Y - point.Y);
        // The cost without walls or turns: 3 across and 2 up is 30 + 8 = 38, the same as two
        // diagonal steps and one straight.
        return (10 * Math.Max(x, y)) + (4 * Math.Min(x, y));
    }

    public int GetGOnTurn() => 1;

    /// <summary>
    /// As uint, a negative coordinate becomes huge and fails the same comparison, before the array
    /// is touched.
    /// </summary>
    public bool CanMove(Point2 point, Point2 next) =>
        (uint)next.X < Size && (uint)next.Y < Size && !walls[(next.Y * Size) + next.X];

    public bool IsArrive(Point2 point) => point == goal;
}
