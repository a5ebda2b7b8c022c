using Engine.Rendering;

namespace KX.Utility;

/// <summary>Draws curves with a <see cref="LineRenderer"/>.</summary>
internal static class LineRendererEx
{
    /// <summary>Draws the shorter arc between two points around a centre. If their distances from it differ, the radius changes evenly.</summary>
    public static void DrawArc(this LineRenderer line, Vector3 start, Vector3 end, Vector3 center)
    {
        const int pieces = 30;
        Span<Vector3> points = stackalloc Vector3[pieces + 1];
        for (int i = 0; i <= pieces; i++) points[i] = center + Mathx.Slerp(start - center, end - center, (float)i / pieces);
        line.SetPoints(points);
    }
}
