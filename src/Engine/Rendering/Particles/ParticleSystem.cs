using Engine.Graphics;

namespace Engine.Rendering.Particles;

/// <summary>A particle system: many small images with a short lifetime, for dust, leaves, sparks or smoke.</summary>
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

    // ---- Playback --------------------------------------------------------------------------------------------

    [Exposed, Stored] public float Speed { get; set; } = 1;

    /// <summary>The duration of the emission in seconds. Then it starts again if <see cref="Loops"/> is set, or else ends.</summary>
    [Exposed, Stored] public float Duration { get; set; } = 5;

    [Exposed, Stored] public bool Loops { get; set; } = true;

    /// <summary>The seconds that are simulated at the start, so that the effect is already in progress (prewarm).</summary>
    [Exposed, Stored] public float Headstart { get; set; }

    [Exposed, Stored] public bool PlaysOnEnable { get; set; } = true;

    /// <summary>
    /// Whether a system that is still playing continues when it is enabled again. Otherwise enabling removes all particles, and restarts the
    /// system if <see cref="PlaysOnEnable"/> is set.
    /// </summary>
    [Exposed, Stored] public bool KeepsState { get; set; }

    /// <summary>Whether the particles are simulated in local space and move with the object. Otherwise they stay in the world.</summary>
    [Exposed, Stored] public bool IsCarried { get; set; }

    /// <summary>Maximum number of live particles. No more are emitted beyond it.</summary>
    [Exposed, Stored] public int MostParticles { get; set; } = 1000;

    // ---- Emission --------------------------------------------------------------------------------------------

    [Stored] public ParticleShape Shape { get; set; } = new();

    /// <summary>Particles emitted per second.</summary>
    [Exposed, Stored] public float Rate { get; set; } = 10;

    /// <summary>Particles emitted per unit that the object moves.</summary>
    [Exposed, Stored] public float RateByWay { get; set; }

    [Stored] public ParticleBurst[] Bursts { get; set; } = [];

    // Pairs are ranges: minimum and maximum.

    /// <summary>The range of lifetimes, in seconds.</summary>
    [Stored] public Vector2 Life { get; set; } = new(5);

    [Stored] public Vector2 StartSpeed { get; set; } = Vector2.One;

    [Stored] public Vector2 StartSize { get; set; } = new(0.2f);

    /// <summary>The range of initial rotations, in degrees.</summary>
    [Stored] public Vector2 StartTurn { get; set; }

    /// <summary>The range of angular speeds, in degrees per second. The direction is random.</summary>
    [Stored] public Vector2 Spin { get; set; }

    /// <summary>The initial colour: a random one of the gradient.</summary>
    [Stored] public Gradient StartColor { get; set; } = new();

    // ---- Changes over time -----------------------------------------------------------------------------------

    /// <summary>The factor on a particle's initial size, by the elapsed fraction of its lifetime.</summary>
    [Stored] public AnimationCurve SizeOverLife { get; set => Reset(ref field, value); } = new();

    /// <summary>The factor on a particle's initial colour, by the elapsed fraction of its lifetime.</summary>
    [Stored] public Gradient ColorOverLife { get; set => Reset(ref field, value); } = new();

    /// <summary>A constant acceleration such as gravity, in units per second squared. In local space if <see cref="IsCarried"/> is set.</summary>
    [Stored] public Vector3 Pull { get; set; }

    /// <summary>The drag coefficient, per second: velocity decays exponentially towards that of the wind.</summary>
    [Exposed, Stored] public float Drag { get; set; }

    /// <summary>The velocity of the air, in local space if <see cref="IsCarried"/> is set. It affects particles as far as they have drag.</summary>
    [Stored] public Vector3 Wind { get; set; }

    /// <summary>The approximate acceleration by turbulence, in units per second squared.</summary>
    [Exposed, Stored] public float Turbulence { get; set; }

    /// <summary>A factor on the size of the turbulence's eddies. At 1, they are about 3 units wide.</summary>
    [Exposed, Stored] public float TurbulenceSize { get; set; } = 2;

    [Exposed, Stored] public ParticleFacing Facing { get; set; }

    /// <summary>For <see cref="ParticleFacing.Way"/>: a particle's length is its width times (1 + this factor * its speed).</summary>
    [Exposed, Stored] public float Stretch { get; set; } = 0.1f;

    // ---- State and control -----------------------------------------------------------------------------------

    /// <summary>Whether particles are being emitted or still alive.</summary>
    [Exposed] public bool IsPlaying => cloud.IsEmitting || cloud.Count > 0;

    [Exposed] public int Count => cloud.Count;

    /// <summary>The live particles, to be read and changed in place. To remove one in the next frame, set its remaining lifetime to 0.</summary>
    public Span<Particle> Particles => cloud.Live;

    public override long MemoryEstimate => cloud.MemoryEstimate;

    /// <summary>Starts emission from the beginning. Live particles stay.</summary>
    [Exposed] public void Play() => cloud.Start();

    /// <summary>Stops emission.</summary>
    /// <param name="clears">Whether live particles are removed too.</param>
    [Exposed]
    public void Stop(bool clears = false)
    {
        cloud.IsEmitting = false;
        if (clears) Clear();
    }

    [Exposed] public void Clear() => cloud.Clear();

    /// <summary>Emits a number of particles now, in addition to the regular ones.</summary>
    [Exposed] public void Emit(int count) => cloud.Emit(count);

    protected internal override void OnEnable()
    {
        ParticleStage.Add(cloud);
        if (KeepsState && IsPlaying) return;
        Clear();
        if (PlaysOnEnable) Play();
    }

    protected internal override void OnDisable()
    {
        ParticleStage.Remove(cloud);
        if (!KeepsState) Stop();
    }

    // ---- Rendering -------------------------------------------------------------------------------------------

    protected internal override Mesh? DrawnMesh => cloud.Count > 0 ? DynamicQuads.Mesh : null;

    protected internal override DynamicQuads DrawnShape => quads.Shape;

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

    /// <summary>Marks the bounding box of the particles as changed.</summary>
    internal void MarkMoved() => Changed();
}
