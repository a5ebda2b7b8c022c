using Engine.Graphics;

namespace Addons.Ocean;

/// <summary>The sea of a scene, at the height of its object. There is one; its <see cref="OceanGrid"/>s lie below it.</summary>
[Exposed]
public sealed class OceanRenderer : Behaviour
{
    private static readonly List<OceanRenderer> all = [];

    /// <summary>Of those that are there, the sea that came last; or null.</summary>
    [Exposed] public static OceanRenderer? Instance => all.LastOrDefault();

    [Exposed, Stored] public EnvironmentBlend BlendMode { get; set; }

    /// <summary>The colour of deep water.</summary>
    [Exposed, Stored] public Color DeepColor { get; set; } = new(0.05f, 0.24f, 0.32f);

    [Exposed, Stored] public Color ShallowColor { get; set; } = new(0.22f, 0.55f, 0.53f);

    /// <summary>The height of the largest waves.</summary>
    [Exposed, Stored] public float WaveHeight { get; set; } = 0.35f;

    /// <summary>What is reflected where <see cref="ReflectionQuality.CubeMap"/> is asked for.</summary>
    [Stored] public CubeTexture? Surroundings { get; set; }

    /// <summary>Also while the sea is switched off.</summary>
    public IReadOnlyList<OceanGrid> Grids
    {
        get
        {
            var grids = new List<OceanGrid>();
            GetComponentsInChildren(grids, includeInactive: true);
            return grids;
        }
    }

    // ---- For whoever draws the world in another size than the window ------------------------------------------

    /// <summary>The size in which the world is drawn; null for that of the window.</summary>
    public Point2? TargetResolution { get; set; }

    /// <summary>What the world is drawn into; null for the window.</summary>
    public RenderTexture? SharedTarget { get; set; }

    protected override void OnAdded() => all.Add(this);

    protected override void OnDestroy() => all.Remove(this);
}
