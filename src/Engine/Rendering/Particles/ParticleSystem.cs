using Engine.Graphics;

namespace Engine.Rendering.Particles;

/// <summary>Many small pictures with a short life of their own: dust, leaves, sparks, smoke.</summary>
[Exposed]
public sealed class ParticleSystem : Renderer, IPlayback
{
    private readonly ParticleCloud cloud;
    private readonly ParticleQuads quads = new();
    private LifeTable? overLife;

    public ParticleSystem()
    {
        cloud = new ParticleCloud(this);
        ShadowCasting = ShadowCasting.Off;
    }

    // ---- How it plays ----------------------------------------------------------------------------------------

    [Exposed, Stored] public float Speed { get; set; } = 1;

    /// <summary>For how many seconds particles come, before it is over or starts again.</summary>
    [Exposed, Stored] public float Duration { get; set; } = 5;

    [Exposed, Stored] public bool Loops { get; set; } = true;

    /// <summary>Looks as if it had been playing for so many seconds when it starts.</summary>
    [Exposed, Stored] public float Headstart { get; set; }

    [Exposed, Stored] public bool PlaysOnEnable { get; set; } = true;

    /// <summary>Keeps its particles when it is switched off and on. Others start afresh.</summary>
    [Exposed, Stored] public bool KeepsState { get; set; }

    /// <summary>The particles move with the object, or stay behind in the world.</summary>
    [Exposed, Stored] public bool IsCarried { get; set; }

    /// <summary>When there are so many, no new ones come.</summary>
    [Exposed, Stored] public int MostParticles { get; set; } = 1000;

    // ---- What comes ------------------------------------------------------------------------------------------

    [Stored] public ParticleShape Shape { get; set; } = new();

    /// <summary>Particles a second.</summary>
    [Exposed, Stored] public float Rate { get; set; } = 10;

    /// <summary>Particles for each unit that the object moves.</summary>
    [Exposed, Stored] public float RateByWay { get; set; }

    [Stored] public ParticleBurst[] Bursts { get; set; } = [];

    // Of each pair the first is the least and the second the most.

    /// <summary>In seconds.</summary>
    [Stored] public Vector2 Life { get; set; } = new(5);

    [Stored] public Vector2 StartSpeed { get; set; } = Vector2.One;

    [Stored] public Vector2 StartSize { get; set; } = new(0.2f);

    /// <summary>In degrees.</summary>
    [Stored] public Vector2 StartTurn { get; set; }

    /// <summary>In degrees a second, either way round.</summary>
    [Stored] public Vector2 Spin { get; set; }

    /// <summary>Each particle takes a colour from anywhere in it.</summary>
    [Stored] public Gradient StartColor { get; set; } = new();

    // ---- What becomes of them --------------------------------------------------------------------------------

    /// <summary>Their size over their life, from 0 to 1, as a factor.</summary>
    [Stored] public AnimationCurve SizeOverLife { get; set => Reset(ref field, value); } = new();

    /// <summary>Their colour over their life, as a factor.</summary>
    [Stored] public Gradient ColorOverLife { get; set => Reset(ref field, value); } = new();

    /// <summary>Pulls them, in units a second per second.</summary>
    [Stored] public Vector3 Pull { get; set; }

    /// <summary>The share of their speed that they lose in a second.</summary>
    [Exposed, Stored] public float Drag { get; set; }

    /// <summary>The air moves so fast, and takes them along as far as they have drag.</summary>
    [Stored] public Vector3 Wind { get; set; }

    /// <summary>How strongly eddies push them about.</summary>
    [Exposed, Stored] public float Turbulence { get; set; }

    /// <summary>How wide the eddies are.</summary>
    [Exposed, Stored] public float TurbulenceSize { get; set; } = 2;

    [Exposed, Stored] public ParticleFacing Facing { get; set; }

    /// <summary>How much longer than wide they are for each unit a second, when they face their way.</summary>
    [Exposed, Stored] public float Stretch { get; set; } = 0.1f;

    // ---- At play ---------------------------------------------------------------------------------------------

    /// <summary>New particles come, or old ones still live.</summary>
    [Exposed] public bool IsPlaying => cloud.IsEmitting || cloud.Count > 0;

    [Exposed] public int Count => cloud.Count;

    /// <summary>The live particles, to be read and changed in place. One with no time left dies in the next frame.</summary>
    public Span<Particle> Particles => cloud.Live;

    public override long MemoryEstimate => cloud.MemoryEstimate;

    /// <summary>Starts from the beginning. Particles that still live stay.</summary>
    [Exposed] public void Play() => cloud.Start();

    /// <summary>Lets no new particles come.</summary>
    /// <param name="clears">Whether those that live go too.</param>
    [Exposed]
    public void Stop(bool clears = false)
    {
        cloud.IsEmitting = false;
        if (clears) Clear();
    }

    [Exposed] public void Clear() => cloud.Clear();

    /// <summary>Lets some come now, beside those that come anyway.</summary>
    [Exposed] public void Emit(int count) => cloud.Emit(count);

    protected internal override void OnEnable()
    {
        ParticleStage.Enter(cloud);
        if (KeepsState) return;
        Clear();
        if (PlaysOnEnable) Play();
    }

    protected internal override void OnDisable() => ParticleStage.Leave(cloud);

    // ---- For the layer ---------------------------------------------------------------------------------------

    protected internal override Mesh? DrawnMesh => cloud.Count > 0 ? FrameShape.Mesh : null;

    protected internal override FrameShape DrawnShape => quads.Shape;

    protected internal override Material DefaultMaterial => BuiltInMaterials.Particle;

    protected internal override Matrix4x4 DrawnMatrix => Matrix4x4.Identity;

    protected internal override Matrix4x4 BoundsMatrix => IsCarried || cloud.Count == 0 ? Transform.WorldMatrix : Matrix4x4.Identity;

    protected internal override Bounds LocalBounds => cloud.Bounds;

    protected internal override bool BuildsForCamera => true;

    protected internal override void BuildFor(Camera camera) => quads.Build(cloud, camera);

    private void Reset<T>(ref T field, T value)
    {
        field = value;
        overLife = null;
    }

    internal LifeTable OverLife => overLife ??= new LifeTable(SizeOverLife, ColorOverLife);

    /// <summary>The particles are elsewhere now.</summary>
    internal void TellMoved() => Changed();
}
