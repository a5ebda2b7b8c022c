using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws a fading ribbon along the recent path of its object.</summary>
[Exposed]
public sealed class TrailRenderer : Renderer
{
    /// <summary>The minimum length of a segment as a fraction of its distance from the camera. Shorter ones are merged.</summary>
    private const float ShortestPiece = 0.008f;

    private readonly DynamicQuads shape = new();

    /// <summary>
    /// The points of the trail, oldest first. While the trail grows, the last one follows the object. A gap has no width: it separates a new
    /// trail from one that is still fading.
    /// </summary>
    private readonly List<(Vector3 Place, double Time, bool IsGap)> points = [];
    private Ribbon.Knot[] knots = [];
    private int version;
    private bool hasGrown;

    public TrailRenderer() => ShadowCasting = ShadowCasting.Off;

    /// <summary>The seconds for which a point is shown. 0 disables the trail.</summary>
    [Exposed, Stored] public float Lifetime { get; set; } = 0.5f;

    /// <summary>The distance after which a further point is added, in metres.</summary>
    [Exposed, Stored] public float Step { get; set; } = 0.1f;

    /// <summary>Whether new points are added. Existing ones fade out regardless.</summary>
    [Exposed, Stored] public bool IsGrowing { get; set; } = true;

    /// <summary>The width at the object.</summary>
    [Exposed, Stored] public float StartWidth { get; set; } = 0.2f;

    [Exposed, Stored] public float EndWidth { get; set; }

    /// <summary>The colours from the object to the end of the trail.</summary>
    [Stored] public Gradient Colors { get; set; } = new();

    protected internal override Mesh? DrawnMesh => points.Count > 1 ? DynamicQuads.Mesh : null;

    protected internal override DynamicQuads DrawnShape => shape;

    protected internal override Material DefaultMaterial => BuiltInMaterials.Sprite;

    protected internal override Matrix4x4 DrawnMatrix => Matrix4x4.Identity;

    protected internal override Matrix4x4 BoundsMatrix => points.Count > 1 ? Matrix4x4.Identity : Transform.WorldMatrix;

    protected internal override bool BuildsForCamera => true;

    internal override int ShapeVersion => version;

    protected internal override Bounds LocalBounds
    {
        get
        {
            if (points.Count < 2) return default;
            var box = Bounds.Empty;
            foreach (var (place, _, _) in points) box = box.Include(place);
            var margin = new Vector3(MathF.Max(StartWidth, EndWidth) / 2);
            return new Bounds(box.Min - margin, box.Max + margin);
        }
    }

    /// <summary>Removes the trail.</summary>
    [Exposed]
    public void Clear()
    {
        points.Clear();
        version++;
    }

    protected internal override void OnEnable() => Clear();

    protected internal override void OnLateFrame()
    {
        while (points.Count > 0 && points[0].Time + Lifetime <= Time.GameTime) points.RemoveAt(0);
        bool grows = IsGrowing && Lifetime > 0;
        if (grows) Grow(Transform.Position);
        hasGrown = grows;
        version++;
    }

    protected internal override void BuildFor(Camera camera)
    {
        if (points.Count < 2) return;
        if (knots.Length < points.Count) knots = new Ribbon.Knot[Math.Max(points.Count, knots.Length * 2)];
        var view = camera.Transform;
        var eye = view.Position;
        int count = 0;
        for (int i = points.Count - 1; i >= 0; i--)
        {
            var (place, time, isGap) = points[i];
            bool isEnd = i == 0 || count == 0;
            if (!isEnd && !isGap && Vector3.Distance(place, knots[count - 1].Place) < ShortestPiece * Vector3.Distance(place, eye)) continue;
            float age = (float)(Time.GameTime - time) / Lifetime;
            knots[count++] = new Ribbon.Knot(place, isGap ? 0 : Mathx.Lerp(StartWidth, EndWidth, age), Colors.Evaluate(age));
        }

        Ribbon.Build(shape, knots.AsSpan(0, count), eye, camera.IsOrthographic ? view.Forward : null);
    }

    private void Grow(Vector3 place)
    {
        // A new trail isn't connected with the previous one that is still fading.
        if (!hasGrown && points.Count > 0) points.AddRange([points[^1] with { IsGap = true }, (place, Time.GameTime, true), (place, Time.GameTime, false), (place, Time.GameTime, false)]);
        bool isDue = points.Count < 2 || Vector3.Distance(points[^2].Place, place) >= Step;
        if (isDue) points.Add((place, Time.GameTime, false));
        else points[^1] = (place, Time.GameTime, false);
    }
}
