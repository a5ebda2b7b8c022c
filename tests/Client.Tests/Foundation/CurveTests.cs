/*
 * Checks Bezier curves, Catmull-Rom splines and a component that draws a curve through movable
 * control objects. The curve classes are called directly and compared with points worked out by
 * hand. The component is driven by frames, because changes to its control points or to MaxCount
 * are picked up there.
 */
using Framework;

namespace Client.Tests.Foundation;

public sealed class CurveTests : IDisposable
{
    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void The_parameter_of_a_bezier_curve_is_clamped_to_the_range_from_0_to_1()
    {
        var curve = new Bezier([Vector3.Zero, new(1, 2, 0), new(2, 0, 0)]);
        // At 0.5 the three points weigh 1/4, 1/2 and 1/4, so x = 0.5 + 0.5 = 1 and y = 2 / 2 = 1.
        Assert.Equal(new Vector3(1, 1, 0), curve.GetPoint(0.5f));
        Assert.Equal(Vector3.Zero, curve.GetPoint(-1));
        Assert.Equal(new Vector3(2, 0, 0), curve.GetPoint(2));
    }

    [Fact]
    public void Removing_a_curve_point_removes_its_duplicates_but_at_least_two_points_remain()
    {
        List<Vector3> points = [Vector3.UnitX, Vector3.UnitX, Vector3.UnitY, Vector3.UnitZ];
        var curve = new Bezier(points);
        curve.RemovePoint(Vector3.UnitX);
        // The curve works on the list it was given, so the removal shows in the caller's list.
        Assert.Equal([Vector3.UnitY, Vector3.UnitZ], points);
        Assert.Throws<InvalidOperationException>(() => curve.RemovePoint(Vector3.UnitY));
        // With two points left, index 2 is already out of range: AddPointAt does not append at the
        // end.
        Assert.Throws<ArgumentOutOfRangeException>(() => curve.AddPointAt(2, Vector3.Zero));
    }

    [Fact]
    public void A_spline_runs_through_its_points()
    {
        var path = new CatmulRom([Vector3.Zero, new(0, 1, 5), new(0, 0, 10)], 10);
        // Three points at 10 steps each make 30 steps and so 31 samples. The middle control point
        // falls on sample 15, halfway.
        Assert.Equal(31, path.GetPoints().Count);
        Assert.Equal(new Vector3(0, 1, 5), path.GetPoints()[15]);
        Assert.All(path.GetPoints(), point => Assert.Equal(0, point.X));
        AssertNear(new Vector3(0, 0, 10), path.GetPoint(1));
    }

    [Fact]
    public void Moving_a_control_point_redraws_its_curve_and_MaxCount_adds_or_removes_control_points()
    {
        var curve = new GameObject("curve").AddComponent<BezierDrawLine>();
        curve.controlItem = new GameObject("control", typeof(CurvePointMove));
        curve.controlItem.SetActive(false);
        curve.MaxCount = 2;
        GameLoop.RunFrame(0.05);
        curve.controlList[1].Position = new Vector3(4, 0, 0);
        for (int i = 0; i < 4; i++) GameLoop.RunFrame(0.05);
        Assert.Equal(21, curve.points.Count);
        Assert.Equal(new Vector3(4, 0, 0), curve.points[^1]);

        curve.MaxCount = 4;
        GameLoop.RunFrame(0.05);
        // Added control points start where the last one was, so the curve keeps its end.
        Assert.Equal(new Vector3(4, 0, 0), curve.controlList[3].Position);
        curve.MaxCount = 2;
        GameLoop.RunFrame(0.05);
        Assert.Equal(2, curve.Transform.ChildCount);
    }

    /// <summary>
    /// Allows for rounding in the computed coordinates, where an exact comparison could fail.
    /// </summary>
    private static void AssertNear(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.001f, $"expected {expected}, got {actual}");
}
