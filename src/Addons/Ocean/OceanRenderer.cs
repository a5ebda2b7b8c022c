using Engine.Graphics;

namespace Addons.Ocean;

/// <summary>The sea of a scene, with its water level at the height of its object. Its surfaces are <see cref="OceanGrid"/>s in its children.</summary>
[Exposed]
public sealed class OceanRenderer : Behaviour
{
    private static readonly List<OceanRenderer> all = [];

    /// <summary>The most recently added of the existing seas; null when there is none.</summary>
    [Exposed] public static OceanRenderer? Instance => all.LastOrDefault();

    [Exposed, Stored] public EnvironmentBlend BlendMode { get; set; }

    /// <summary>The colour of the water at a flat viewing angle. From above, <see cref="ShallowColor"/> is mixed in.</summary>
    [Exposed, Stored] public Color DeepColor { get; set; } = new(0.05f, 0.24f, 0.32f);

    [Exposed, Stored] public Color ShallowColor { get; set; } = new(0.22f, 0.55f, 0.53f);

    /// <summary>The maximum height of a wave above the water level, in metres.</summary>
    [Exposed, Stored] public float WaveHeight { get; set; } = 0.35f;

    /// <summary>The cube map that <see cref="ReflectionQuality.CubeMap"/> reflects; null for the sky.</summary>
    [Stored] public CubeTexture? Surroundings { get; set; }

    /// <summary>The surfaces of the sea, also inactive ones.</summary>
    public IReadOnlyList<OceanGrid> Grids
    {
        get
        {
            var grids = new List<OceanGrid>();
            GetComponentsInChildren(grids, includeInactive: true);
            return grids;
        }
    }

    // ---- For cameras that render at another resolution than the window's ---------------------------------------

    /// <summary>The resolution at which the world is rendered; null for the window's. The resolution of the reflection depends on it.</summary>
    public Point2? TargetResolution { get; set; }

    /// <summary>The render target of the world; null for the window. The sea doesn't use it.</summary>
    public RenderTexture? SharedTarget { get; set; }

    protected override void OnAdded() => all.Add(this);

    protected override void OnDestroy() => all.Remove(this);
}
