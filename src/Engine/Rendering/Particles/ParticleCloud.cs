using System.Runtime.CompilerServices;

namespace Engine.Rendering.Particles;

/// <summary>The live particles of a system: emits, moves and removes them.</summary>
internal sealed class ParticleCloud(ParticleSystem system)
{
    /// <summary>The initial capacity: enough for a puff of dust without another allocation.</summary>
    public const int InitialCapacity = 64;

    private readonly ParticleRandom dice = new((uint)system.InstanceId);
    private Particle[] particles = new Particle[InitialCapacity];
    private float time;
    private float pendingFraction;
    private Vector3 lastPlace;

    /// <summary>Whether the first update after the start is still due. Moving the object until then emits no particles along the path.</summary>
    private bool isFresh;

    /// <summary>The current time step in seconds, at the system's speed. Like the next four fields, it is the same for all particles.</summary>
    private float seconds;
    /// <summary>The fraction of a particle's velocity relative to the wind that drag leaves after the time step.</summary>
    private float velocityFactor;
    /// <summary>The change of velocity by turbulence where its noise is 1.</summary>
    private float turbulence;
    /// <summary>The time in seconds at which the noise of the turbulence is sampled.</summary>
    private float noiseTime;
    /// <summary>The change of velocity by <see cref="ParticleSystem.Pull"/>.</summary>
    private Vector3 pull;

    public ParticleSystem System => system;

    public int Count { get; private set; }

    public bool IsEmitting { get; set; }

    public Span<Particle> Live => particles.AsSpan(0, Count);

    /// <summary>The bounding box of the particles, in the same space as their positions.</summary>
    public Bounds Bounds { get; private set; }

    public long MemoryEstimate => particles.Length * (long)Unsafe.SizeOf<Particle>();

    /// <summary>Transforms from the particles' space to world space.</summary>
    public Matrix4x4 ToWorld => system.IsCarried ? system.Transform.WorldMatrix : Matrix4x4.Identity;

    // ---- Start and clear -------------------------------------------------------------------------------------

    public void Start()
    {
        IsEmitting = true;
        time = pendingFraction = 0;
        lastPlace = system.Transform.Position;
        const float step = 1 / 15f;
        for (float left = system.Headstart; left > 0; left -= step) Advance(step);
        isFresh = true;
    }

    public void Clear()
    {
        Count = 0;
        Measure();
    }

    // ---- Update per frame ------------------------------------------------------------------------------------

    public void Advance(float passed)
    {
        Begin(passed);
        Move(0, Count);
        End();
    }

    public void Begin(float passed)
    {
        seconds = passed * system.Speed;
        velocityFactor = MathF.Exp(-system.Drag * seconds);
        turbulence = system.Turbulence * seconds;
        noiseTime = (float)(Time.GameTime % 1000);
        pull = system.Pull * seconds;
    }

    /// <summary>Moves a range of particles by the time step set in <see cref="Begin"/>. May run on any thread.</summary>
    /// <param name="end">The index after the last particle.</param>
    public void Move(int start, int end)
    {
        var wind = system.Wind;
        float scale = 1 / MathF.Max(system.TurbulenceSize, 0.01f);
        foreach (ref var particle in particles.AsSpan(start, end - start))
        {
            particle.Left -= seconds;
            var velocity = wind + ((particle.Velocity - wind) * velocityFactor) + pull;
            if (turbulence != 0) velocity += CurlNoise.At(particle.Position * scale, noiseTime) * turbulence;
            particle.Velocity = velocity;
            particle.Position += velocity * seconds;
            particle.Turn += particle.Spin * seconds;
        }
    }

    public void End()
    {
        RemoveDead();
        if (IsEmitting) Emit();
        Measure();
    }

    private void RemoveDead()
    {
        int kept = 0;
        while (kept < Count && particles[kept].Left > 0) kept++;
        for (int i = kept + 1; i < Count; i++)
            if (particles[i].Left > 0) particles[kept++] = particles[i];
        Count = kept;
    }

    private void Measure()
    {
        var box = Bounds.Empty;
        float widest = 0;
        foreach (ref readonly var particle in Live)
        {
            box = box.Include(particle.Position);
            widest = MathF.Max(widest, particle.Size);
        }

        // The size of a particle is in world units, also in local space.
        var margin = new Vector3(widest * system.OverLife.LargestSize);
        if (system.IsCarried) margin = Mathx.DivideOrZero(margin, Vector3.Abs(system.Transform.WorldScale));
        Bounds = Count == 0 ? default : new Bounds(box.Min - margin, box.Max + margin);
        system.MarkMoved();
    }

    // ---- Emission --------------------------------------------------------------------------------------------

    /// <summary>Emits a number of particles immediately.</summary>
    public void Emit(int wanted)
    {
        if (ParticleEmitter.TryPrepare(system, out var emitter)) Add(wanted, emitter, system.Transform.Position);
    }

    private void Emit()
    {
        var place = system.Transform.Position;
        if (isFresh) lastPlace = place;
        isFresh = false;
        pendingFraction += (system.Rate * seconds) + (system.RateByWay * Vector3.Distance(place, lastPlace));
        int due = (int)pendingFraction;
        pendingFraction -= due;
        due += CountBursts(time, system.Duration > 0 ? MathF.Min(time + seconds, system.Duration) : seconds);
        time += seconds;
        if (time >= system.Duration)
        {
            time = system.Duration > 0 ? time % system.Duration : 0;
            IsEmitting = system.Loops;
            if (IsEmitting) due += CountBursts(0, time);
        }

        if (due > 0 && ParticleEmitter.TryPrepare(system, out var emitter)) Add(due, emitter, lastPlace);
        lastPlace = place;
    }

    private int CountBursts(float from, float to)
    {
        int count = 0;
        foreach (var burst in system.Bursts)
            if (burst.Time >= from && burst.Time < to) count += burst.Count;
        return count;
    }

    /// <summary>Adds new particles, up to the system's maximum, distributed between an earlier position of the object and the current one.</summary>
    private void Add(int wanted, in ParticleEmitter emitter, Vector3 from)
    {
        int end = Math.Min(Count + wanted, system.MostParticles);
        if (end > particles.Length) Array.Resize(ref particles, (int)BitOperations.RoundUpToPowerOf2((uint)end));
        var back = system.IsCarried ? Vector3.Zero : from - system.Transform.Position;
        for (; Count < end; Count++)
        {
            float earlier = dice.Next();
            particles[Count] = emitter.Create(dice);
            particles[Count].Position += back * earlier;
        }
    }
}
