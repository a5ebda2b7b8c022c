/*
 * Draws a list of points as a strip of quads, with two corners per point. Changes to the points go
 * through Moved, which raises the shape version and reports the change. BuildFor then computes the
 * corners anew for the camera it is given, because the ribbon's sideways direction depends on
 * where that camera is. The one mesh and its buffers are reused for each camera, so they hold the
 * shape of the last one built.
 */
using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Shows a line through points as a ribbon that turns its flat side to each camera.</summary>
[Exposed]
public sealed class LineRenderer : Renderer
{
    private readonly Mesh mesh = new() { Name = "Line" };
    private readonly List<Vector3> points = [];
    private Vector3[] corners = [];
    private Vector2[] uvs = [];
    private Color32[] colors = [];
    private int[] triangles = [];
    private int version = 1;

    public LineRenderer() => ShadowCasting = ShadowCasting.Off;

    // ---- The points ------------------------------------------------------------------------------------------

    /// <summary>Points that come new lie at the origin.</summary>
    [Exposed]
    public int PointCount
    {
        get => points.Count;
        set
        {
            // Shrinking drops points from the end; the remaining ones keep their places.
            if (value < points.Count) points.RemoveRange(value, points.Count - value);
            while (points.Count < value) points.Add(Vector3.Zero);
            Moved();
        }
    }

    [Stored]
    public Vector3[] Points
    {
        // Returns a copy, so changing its elements doesn't move the line.
        get => [.. points];
        set => SetPoints(value);
    }

    /// <summary>Whether the points are places of the world, or move with the object.</summary>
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

    // ---- Looks -----------------------------------------------------------------------------------------------

    [Exposed, Stored] public float StartWidth { get; set => Change(ref field, value); } = 0.1f;

    [Exposed, Stored] public float EndWidth { get; set => Change(ref field, value); } = 0.1f;

    [Exposed, Stored] public Color StartColor { get; set; } = Color.White;

    [Exposed, Stored] public Color EndColor { get; set; } = Color.White;

    // ---- For the layer ---------------------------------------------------------------------------------------

    protected internal override Mesh? DrawnMesh => points.Count > 1 ? mesh : null;

    protected internal override Material DefaultMaterial => BuiltInMaterials.Sprite;

    /// <summary>
    /// World points must not be moved again by the object's transform.
    /// </summary>
    protected internal override Matrix4x4 DrawnMatrix => IsInWorld ? Matrix4x4.Identity : base.DrawnMatrix;

    protected internal override bool BuildsForCamera => true;

    internal override int ShapeVersion => version;

    protected internal override Bounds LocalBounds
    {
        get
        {
            if (points.Count == 0) return default;
            var box = Bounds.Of(System.Runtime.InteropServices.CollectionsMarshal.AsSpan(points));
            // The points are only the ribbon's centre line; half the larger width covers its
            // edges, whichever way it turns.
            var margin = new Vector3(MathF.Max(StartWidth, EndWidth) / 2);
            return new Bounds(box.Min - margin, box.Max + margin);
        }
    }

    protected internal override void BuildFor(Camera camera)
    {
        if (points.Count < 2) return;
        MakeRoom();
        var eye = camera.Transform.Position;
        // The eye must be in the same space as the points before they are subtracted.
        if (!IsInWorld) eye = Transform.InverseTransformPoint(eye);
        for (int i = 0; i < points.Count; i++)
        {
            float part = i / (points.Count - 1f);
            // The direction at a point runs from its previous to its next neighbour, which smooths
            // corners. The end points use themselves in place of the missing neighbour.
            var along = points[Math.Min(i + 1, points.Count - 1)] - points[Math.Max(i - 1, 0)];
            var view = camera.IsOrthographic ? camera.Transform.Forward : points[i] - eye;
            // The cross product is perpendicular to both the view and the line. It is zero where
            // the line runs straight along the view or neighbours coincide, and there the ribbon
            // has no width.
            var side = Mathx.NormalizeOrZero(Vector3.Cross(view, along)) * (Mathx.Lerp(StartWidth, EndWidth, part) / 2);
            (corners[i * 2], corners[(i * 2) + 1]) = (points[i] - side, points[i] + side);
            (uvs[i * 2], uvs[(i * 2) + 1]) = (new Vector2(part, 0), new Vector2(part, 1));
            colors[i * 2] = colors[(i * 2) + 1] = (Color32)Color.Lerp(StartColor, EndColor, part);
        }

        int count = points.Count * 2;
        mesh.Vertices = corners.AsSpan(0, count);
        mesh.Uvs = uvs.AsSpan(0, count);
        mesh.Colors = colors.AsSpan(0, count);
        // The indices depend only on the number of points, so moving points leaves them alone.
        // Three points need two quads, or 12 indices.
        if (mesh.Indices.Length != (points.Count - 1) * 6) mesh.SetTriangles(triangles.AsSpan(0, (points.Count - 1) * 6));
    }

    protected override void Release()
    {
        base.Release();
        // The mesh was created by this renderer and must go with it.
        DestroyNow(mesh);
    }

    private void Moved()
    {
        version++;
        Changed();
    }

    private void MakeRoom()
    {
        int count = points.Count * 2;
        if (corners.Length >= count) return;
        // At least doubling the room keeps reallocations rare when points are added one by one.
        count = Math.Max(count, corners.Length * 2);
        (corners, uvs, colors, triangles) = (new Vector3[count], new Vector2[count], new Color32[count], new int[count * 3]);
        // Fills the indices for the whole capacity, so a shorter line can use the start of the
        // same array.
        for (int i = 0; i < (count / 2) - 1; i++)
        {
            int at = i * 2;
            // Two triangles that share the edge between corners at + 1 and at + 2. The first quad
            // is 0, 1, 2 and 2, 1, 3; the next starts at 2.
            ReadOnlySpan<int> piece = [at, at + 1, at + 2, at + 2, at + 1, at + 3];
            piece.CopyTo(triangles.AsSpan(i * 6));
        }
    }
}
