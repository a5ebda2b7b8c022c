/*
 * Checks the A* search and the conversions between offsets, angles and the eight directions. Field
 * plays the map: it tells the search where it may go, what a step costs and when it has arrived.
 * The search returns whether the goal was reached and gives the path separately, so the tests
 * check both. AStar keeps its nodes in static state, which is why some tests search twice in a
 * row.
 */
using Framework;

namespace Client.Tests.Foundation;

public sealed class GridTests
{
    [Fact]
    public void A_path_leads_to_the_goal_or_else_to_the_nearest_reachable_cell()
    {
        var open = new Field(new Point2(3, 0));
        Assert.True(AStar.Search(default, out var path, open));
        // Diagonal steps cost as much as straight ones, so several three-step paths exist. The
        // expected one also fixes how ties are settled.
        Assert.Equal([new(0, 0), new(1, 1), new(2, 1), new(3, 0)], path!);

        // The walls form a ring around the goal. The nearest reachable cells are two steps from
        // it, and the path ends at one of them, (1, 1).
        var walled = new Field(new Point2(3, 0)) { Walls = point => Math.Max(Math.Abs(point.X - 3), Math.Abs(point.Y)) == 1 };
        Assert.False(AStar.Search(default, out path, walled));
        Assert.Equal([new(0, 0), new(1, 1)], path!);

        var imprisoned = new Field(new Point2(3, 0)) { Walls = _ => true };
        Assert.False(AStar.Search(default, out path, imprisoned));
        // The path is null if no step is possible, and also if the start is the goal. Only the
        // returned value tells the two apart.
        Assert.Null(path);
        Assert.True(AStar.Search(new Point2(3, 0), out path, imprisoned));
        Assert.Null(path);
    }

    [Fact]
    public void A_path_search_is_unaffected_by_a_limit_or_exception_in_the_previous_one()
    {
        var far = new Field(new Point2(1000, 0));
        Assert.False(AStar.Search(default, out var path, far, maxStep: 1));
        Assert.Equal(2, path!.Length);

        // The exception leaves a search half done. The next one starts near the goal and must not
        // pick up its nodes.
        far.Walls = point => point.X == 2 ? throw new InvalidOperationException("on purpose") : false;
        Assert.Throws<InvalidOperationException>(() => AStar.Search(default, out _, far));
        far.Walls = null;
        Assert.True(AStar.Search(new Point2(998, -1), out path, far));
        Assert.Equal([new(998, -1), new(999, 0), new(1000, 0)], path!);
    }

    [Fact]
    public void Different_grid_cells_never_share_a_path_search_node()
    {
        // Joining the coordinates as x * 10000 + y would give 9999 for both cells, so such a key
        // would confuse them.
        Assert.NotSame(AStar.GetNode(1, -1), AStar.GetNode(0, 9999));
        Assert.Same(AStar.GetNode(1, -1), AStar.GetNode(1, -1));
        AStar.ClearNode();
    }

    [Theory]
    [InlineData(1, 0.1f, Direction8.Right)]
    [InlineData(1, 1, Direction8.RightUp)]
    [InlineData(0, -1, Direction8.Down)]
    [InlineData(-1, -0.2f, Direction8.Left)]
    public void An_offset_is_rounded_to_the_nearest_of_eight_directions(float x, float y, Direction8 expected) =>
        Assert.Equal(expected, Direction8Utility.GetDirectionByOffset(x, y));

    /// <summary>
    /// The circle is cut into steps of 45 degrees after wrapping to one turn: -30 becomes 330 and
    /// falls to 315, and 720 becomes 0. 44.9 still counts as Right, though RightUp is nearer.
    /// </summary>
    [Theory]
    [InlineData(330, Direction8.RightDown)]
    [InlineData(-30, Direction8.RightDown)]
    [InlineData(720, Direction8.Right)]
    [InlineData(44.9f, Direction8.Right)]
    [InlineData(90, Direction8.Up)]
    public void An_angle_is_rounded_down_to_one_of_eight_directions(float angle, Direction8 expected) =>
        Assert.Equal(expected, Direction8Utility.GetDirectionByAngle(angle));

    [Fact]
    public void Opposite_directions_have_negated_offsets_and_points_mirrored_through_the_centre_of_the_unit_cell()
    {
        for (var direction = Direction8.Up; direction < Direction8.Max; direction++)
        {
            var opposite = Direction8Utility.GetOppositeDirection(direction);
            Assert.Equal(default, Direction8Utility.GetDirectionOffset(direction) + Direction8Utility.GetDirectionOffset(opposite));
            // Mirroring through (0.5, 0.5) makes each pair add up to (1, 1): Right is at (1, 0.5),
            // so Left is at (0, 0.5).
            Assert.Equal(Vector2.One, Direction8Utility.GetPointByDirection(direction) + Direction8Utility.GetPointByDirection(opposite));
        }

        Assert.Equal(Direction8.Max, Direction8Utility.GetOppositeDirection(Direction8.Max));
        Assert.Equal(new Vector2(1, 0.5f), Direction8Utility.GetPointByDirection(Direction8.Right));
    }

    /// <summary>A grid of the cells within 20 of the origin or the goal, where every step costs 1.</summary>
    private sealed class Field(Point2 goal) : AStarMethod
    {
        public Func<Point2, bool>? Walls { get; set; }

        public int GetG(Point2 point, Direction8 direction) => 1;

        /// <summary>
        /// The larger of the two distances is the exact number of steps on open ground, because a
        /// diagonal step covers both axes at once.
        /// </summary>
        public int GetH(Point2 point) => Math.Max(Math.Abs(point.X - goal.X), Math.Abs(point.Y - goal.Y));

        public int GetGOnTurn() => 0;

        /// <summary>
        /// The two squares keep a failing search finite. For a goal at x = 1000 they do not touch,
        /// so that goal can be reached only from a start in its own square. Without Walls, no cell
        /// inside them is blocked.
        /// </summary>
        public bool CanMove(Point2 point, Point2 next) =>
            (GetH(next) <= 20 || Math.Max(Math.Abs(next.X), Math.Abs(next.Y)) <= 20) && Walls?.Invoke(next) != true;

        public bool IsArrive(Point2 point) => point == goal;
    }
}
