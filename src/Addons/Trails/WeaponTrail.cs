using Engine.Graphics;
using Engine.Rendering;

namespace Addons.Trails;

/// <summary>The trail of a weapon: a ribbon along the past positions of its hilt and tip.</summary>
public class WeaponTrail : Renderer
{
    /// <summary>Maximum number of segments between the positions of two frames, which are far apart in a fast attack.</summary>
    private const int MaxSteps = 4;
    /// <summary>The wanted length of a segment, as a fraction of its distance from the camera.</summary>
    private const float StepLength = 0.01f;
    private const int MaxMoments = 48;

    private readonly DynamicQuads shape = new();
    private readonly List<TrailPoint> moments = [];
    private bool isActive;

    public WeaponTrail() => ShadowCasting = ShadowCasting.Off;

    private readonly record struct TrailPoint(Vector3 Hilt, Vector3 Tip, double Time);

    [Stored] public Transform? Hilt { get; set; }

    [Stored] public Transform? Tip { get; set; }

    /// <summary>The time until a part of the trail has faded, in seconds.</summary>
    [Stored] public float Lifetime { get; set; } = 0.22f;

    /// <summary>The colours from the weapon to the end of the trail.</summary>
    [Stored] public Gradient Colors { get; set; } = new() { Alphas = { (0, 0.8f), (1, 0) } };

    protected override Mesh? DrawnMesh => moments.Count > 1 ? DynamicQuads.Mesh : null;

    protected override DynamicQuads DrawnShape => shape;

    protected override Matrix4x4 DrawnMatrix => Matrix4x4.Identity;

    protected override Matrix4x4 BoundsMatrix => moments.Count > 1 ? Matrix4x4.Identity : Transform.WorldMatrix;

    protected override Bounds LocalBounds
    {
        get
        {
            if (moments.Count < 2) return default;
            var box = Bounds.Empty;
            foreach (var moment in moments) box = box.Include(moment.Hilt).Include(moment.Tip);
            return box;
        }
    }

    protected override Material DefaultMaterial => BuiltInMaterials.Sprite;

    protected override bool BuildsForCamera => true;

    /// <summary>Starts to extend the trail with the movement of the weapon.</summary>
    public void Activate() => isActive = true;

    /// <summary>Stops extending the trail, which then fades.</summary>
    public void Deactivate() => isActive = false;

    /// <summary>Removes the trail at once.</summary>
    public void ResetTrail()
    {
        moments.Clear();
        Changed();
    }

    protected override void OnDisable() => ResetTrail();

    protected override void OnLateFrame()
    {
        while (moments.Count > 0 && (moments.Count == MaxMoments || moments[0].Time + Lifetime <= Time.GameTime)) moments.RemoveAt(0);
        if (isActive && Hilt && Tip && Time.DeltaTime > 0) moments.Add(new TrailPoint(Hilt.Position, Tip.Position, Time.GameTime));
        Changed();
    }

    protected override void BuildFor(Camera camera)
    {
        if (moments.Count < 2) return;
        int steps = CountSteps(camera.Transform.Position), last = (moments.Count - 1) * steps;
        var vertices = shape.TakeRibbon(last + 1);
        for (int i = 0; i <= last; i++)
        {
            int moment = Math.Min(i / steps, moments.Count - 2);
            float part = (i / (float)steps) - moment;
            float age = Mathx.Lerp(AgeOf(moments[moment]), AgeOf(moments[moment + 1]), part);
            var color = (Color32)Colors.Evaluate(age);
            vertices[i * 2] = new DynamicVertex(Round(moment, part, static moment => moment.Hilt), color, new Vector2(age, 0));
            vertices[(i * 2) + 1] = new DynamicVertex(Round(moment, part, static moment => moment.Tip), color, new Vector2(age, 1));
        }
    }

    private int CountSteps(Vector3 eye)
    {
        float longest = 0;
        for (int i = 1; i < moments.Count; i++) longest = MathF.Max(longest, Vector3.Distance(moments[i - 1].Tip, moments[i].Tip) / Vector3.Distance(moments[i].Tip, eye));
        return Math.Clamp((int)MathF.Ceiling(longest / StepLength), 1, MaxSteps);
    }

    /// <summary>Returns the age of a position as a fraction of <see cref="Lifetime"/>.</summary>
    private float AgeOf(in TrailPoint moment) => (float)(Time.GameTime - moment.Time) / Lifetime;

    private Vector3 Round(int moment, float part, Func<TrailPoint, Vector3> end) => Mathx.Spline(
        end(moments[Math.Max(moment - 1, 0)]),
        end(moments[moment]),
        end(moments[moment + 1]),
        end(moments[Math.Min(moment + 2, moments.Count - 1)]),
        part);
}
