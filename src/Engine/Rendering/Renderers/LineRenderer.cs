/*
 * Keeps a list of points and turns it into a strip of quads that faces the camera. Changes to the
 * points end in Moved, which raises the version and marks the renderer as changed. For each
 * camera, BuildFor combines points, widths and colours into knots, takes the eye into the space of
 * the points and lets Ribbon.Build write the vertices. The mesh it reports is the shared empty
 * one, so the geometry comes from DrawnShape.
 */
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws a line through points as a ribbon that faces the camera.</summary>
[Exposed]
public sealed class LineRenderer : Renderer
{
    private readonly DynamicQuads shape = new();
    private readonly List<Vector3> points = [];
    /// <summary>
    /// Reused by each BuildFor and never shrunk, so entries beyond the current number of points may
    /// be left over from earlier builds.
    /// </summary>
    private Ribbon.Knot[] knots = [];
    private int version = 1;

    public LineRenderer() => ShadowCasting = ShadowCasting.Off;

    // ---- Points ----------------------------------------------------------------------------------------------

    /// <summary>The number of points. A higher number adds points at the origin.</summary>
    [Exposed]
    public int PointCount
    {
        get => points.Count;
        set
        {
            if (value < points.Count) points.RemoveRange(value, points.Count - value);
            while (points.Count < value) points.Add(Vector3.Zero);
            Moved();
        }
    }

    [Stored]
    public Vector3[] Points
    {
        get => [.. points];
        set => SetPoints(value);
    }

    /// <summary>Whether the points are in world space. Otherwise they move with the object.</summary>
    [Exposed, Stored] public bool IsInWorld { get; set => Change(ref field, value); } = true;

    [Exposed] public Vector3 GetPoint(int index) => points[index];

    [Exposed]
    public void SetPoint(int index, Vector3 point)
    {
        points[index] = point;
        Moved();
    }

    public void SetPoints(ReadOnlySpan<Vector3> all)
    {
        points.Clear();
        points.AddRange(all);
        Moved();
    }

    // ---- Appearance ------------------------------------------------------------------------------------------

    [Exposed, Stored] public float StartWidth { get; set => Change(ref field, value); } = 0.1f;

    [Exposed, Stored] public float EndWidth { get; set => Change(ref field, value); } = 0.1f;

    /// <summary>
    /// Colours do not affect the bounds and are read anew in each BuildFor, so unlike the widths
    /// they are set without Change.
    /// </summary>
    [Exposed, Stored] public Color StartColor { get; set; } = Color.White;

    [Exposed, Stored] public Color EndColor { get; set; } = Color.White;

    // ---- Rendering -------------------------------------------------------------------------------------------

    protected internal override Mesh? DrawnMesh => points.Count > 1 ? DynamicQuads.Mesh : null;

    protected internal override DynamicQuads DrawnShape => shape;

    protected internal override Material DefaultMaterial => BuiltInMaterials.Sprite;

    protected internal override Matrix4x4 DrawnMatrix => IsInWorld ? Matrix4x4.Identity : base.DrawnMatrix;

    protected internal override bool BuildsForCamera => true;

    /// <summary>
    /// Counts changes of the points, which the version of the shared empty mesh does not reflect.
    /// </summary>
    internal override int ShapeVersion => version;

    protected internal override Bounds LocalBounds
    {
        get
        {
            if (points.Count == 0) return default;
            var box = Bounds.Of(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(points));
            // The ribbon's edges lie half a width to either side of a point: widths of 0.1 and 0.4
            // give a margin of 0.2.
            var margin = new Vector3(MathF.Max(StartWidth, EndWidth) / 2);
            return new Bounds(box.Min - margin, box.Max + margin);
        }
    }

    protected internal override void BuildFor(Camera camera)
    {
        if (points.Count < 2) return;
        if (knots.Length < points.Count) knots = new Ribbon.Knot[Math.Max(points.Count, knots.Length * 2)];
        for (int i = 0; i < points.Count; i++)
        {
            // Goes by index, not by distance: three points give 0, 0.5 and 1. The return for fewer
            // than two points keeps the divisor above 0.
            float part = i / (points.Count - 1f);
            knots[i] = new Ribbon.Knot(points[i], Mathx.Lerp(StartWidth, EndWidth, part), Color.Lerp(StartColor, EndColor, part));
        }

        var view = camera.Transform;
        var (eye, forward) = IsInWorld
            ? (view.Position, view.Forward)
            : (Transform.InverseTransformPoint(view.Position), Transform.InverseTransformDirection(view.Forward));
        // With null for a perspective camera, each point is turned by its own direction from the
        // eye.
        Ribbon.Build(shape, knots.AsSpan(0, points.Count), eye, camera.IsOrthographic ? forward : null);
    }

    private void Moved()
    {
        version++;
        Changed();
    }
}
