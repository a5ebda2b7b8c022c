using Engine.Graphics;
using Engine.Rendering;

namespace Addons.Trails;

/// <summary>The streak that a blade leaves in the air: a sheet between where its hilt and its tip have been.</summary>
public class WeaponTrail : Renderer
{
    /// <summary>Frames are far apart in a quick blow, so the sheet is rounded between them.</summary>
    private const int Steps = 4;
    private const int MostMoments = 48;

    private readonly Mesh mesh = new() { Name = "Weapon trail" };
    private readonly List<Moment> moments = [];
    private readonly Vector3[] vertices = new Vector3[((MostMoments * Steps) + 1) * 2];
    private readonly Vector2[] uvs = new Vector2[((MostMoments * Steps) + 1) * 2];
    private readonly Color32[] colors = new Color32[((MostMoments * Steps) + 1) * 2];
    private readonly int[] triangles = CreateTriangles();
    private bool isActive;

    public WeaponTrail() => ShadowCasting = ShadowCasting.Off;

    private readonly record struct Moment(Vector3 Hilt, Vector3 Tip, double Time);

    [Stored] public Transform? Hilt { get; set; }

    [Stored] public Transform? Tip { get; set; }

    /// <summary>For how many seconds the streak hangs in the air.</summary>
    [Stored] public float Lifetime { get; set; } = 0.22f;

    /// <summary>From the blade to the end.</summary>
    [Stored] public Gradient Colors { get; set; } = new() { Alphas = { (0, 0.8f), (1, 0) } };

    protected override Mesh? DrawnMesh => moments.Count > 1 ? mesh : null;

    protected override Matrix4x4 DrawnMatrix => Matrix4x4.Identity;

    protected override Matrix4x4 BoundsMatrix => moments.Count > 1 ? Matrix4x4.Identity : Transform.WorldMatrix;

    protected override Material DefaultMaterial => BuiltInMaterials.Sprite;

    /// <summary>Lets the blade leave a streak from now on.</summary>
    public void Activate() => isActive = true;

    /// <summary>Lets the streak end where the blade is, and fade.</summary>
    public void Deactivate() => isActive = false;

    /// <summary>Forgets the streak at once.</summary>
    public void ResetTrail()
    {
        moments.Clear();
        Changed();
    }

    protected override void OnDisable() => ResetTrail();

    protected override void OnLateFrame()
    {
        while (moments.Count > 0 && (moments.Count == MostMoments || moments[0].Time + Lifetime <= Time.GameTime)) moments.RemoveAt(0);
        if (isActive && Hilt && Tip && Time.DeltaTime > 0) moments.Add(new Moment(Hilt.Position, Tip.Position, Time.GameTime));
        if (moments.Count > 1) Build();
        Changed();
    }

    protected override void Release()
    {
        base.Release();
        DestroyNow(mesh);
    }

    private void Build()
    {
        int last = (moments.Count - 1) * Steps;
        for (int i = 0; i <= last; i++)
        {
            int moment = Math.Min(i / Steps, moments.Count - 2);
            float part = (i / (float)Steps) - moment;
            float age = Mathx.Lerp(AgeOf(moments[moment]), AgeOf(moments[moment + 1]), part);
            vertices[i * 2] = Round(moment, part, static moment => moment.Hilt);
            vertices[(i * 2) + 1] = Round(moment, part, static moment => moment.Tip);
            (uvs[i * 2], uvs[(i * 2) + 1]) = (new Vector2(age, 0), new Vector2(age, 1));
            colors[i * 2] = colors[(i * 2) + 1] = (Color32)Colors.Evaluate(age);
        }

        int count = (last + 1) * 2;
        mesh.Vertices = vertices.AsSpan(0, count);
        mesh.Uvs = uvs.AsSpan(0, count);
        mesh.Colors = colors.AsSpan(0, count);
        mesh.SetTriangles(triangles.AsSpan(0, last * 6));
    }

    /// <summary>0 for now, 1 when it goes.</summary>
    private float AgeOf(in Moment moment) => (float)(Time.GameTime - moment.Time) / Lifetime;

    private Vector3 Round(int moment, float part, Func<Moment, Vector3> end) => Mathx.Spline(
        end(moments[Math.Max(moment - 1, 0)]),
        end(moments[moment]),
        end(moments[moment + 1]),
        end(moments[Math.Min(moment + 2, moments.Count - 1)]),
        part);

    private static int[] CreateTriangles()
    {
        int[] corners = new int[MostMoments * Steps * 6];
        for (int i = 0; i < MostMoments * Steps; i++)
        {
            int at = i * 2;
            ReadOnlySpan<int> piece = [at, at + 1, at + 2, at + 2, at + 1, at + 3];
            piece.CopyTo(corners.AsSpan(i * 6));
        }

        return corners;
    }
}
