using Engine.Rendering.Particles;

namespace KX.Game;

/// <summary>Moves the particles of its object's particle system to one point, where they disappear.</summary>
public class ParticleFly : Behaviour, ITargetedEffect
{
    /// <summary>The offset of the end point from the target, in the local space of this object.</summary>
    public Vector3 positionOffset;

    /// <summary>The speed of the particles in units per second.</summary>
    public float speed = 0.1f;

    /// <summary>Seconds from the start of the particle system until its particles are moved.</summary>
    public float delay;

    [Runtime] public Transform? targetTransform;

    /// <summary>The target in the local space of this object; null for none. Follows <see cref="targetTransform"/>, if there is one.</summary>
    [Runtime] public Vector3? targetPosition;

    private ParticleSystem? particleSys;
    private double? particleStartTime;

    public void CalTargetPosition()
    {
        if (targetTransform) targetPosition = Transform.InverseTransformPoint(targetTransform.Position);
    }

    protected override void OnAdded() => particleSys = GetComponent<ParticleSystem>();

    protected override void OnEnable() => particleStartTime = null;

    protected override void OnFrame()
    {
        if (!particleSys || !particleSys.IsPlaying)
        {
            particleStartTime = null;
            return;
        }

        particleStartTime ??= Time.GameTime;
        if (Time.GameTime - particleStartTime <= delay) return;
        CalTargetPosition();
        if (targetPosition is not { } position) return;
        var goal = position + positionOffset;
        Draw(particleSys.Particles, particleSys.IsCarried ? goal : Transform.TransformPoint(goal));
    }

    private void Draw(Span<Particle> particles, Vector3 goal)
    {
        float step = speed * Time.DeltaTime;
        foreach (ref var particle in particles)
        {
            if (particle.Left <= 0) continue;
            particle.Velocity = default;
            if (Vector3.Distance(particle.Position, goal) < step) particle.Left = -1;
            particle.Position = Mathx.MoveTowards(particle.Position, goal, step);
        }
    }
}
