using System.Collections;
using Engine.Animation;
using Engine.Rendering;
using Engine.Rendering.Particles;

namespace KX.Tools;

/// <summary>Stops the animators and particles of an effect and hides its renderers until a delay is over, each time it is enabled.</summary>
public sealed class DelayPlay : Behaviour
{
    private readonly List<Animator> animators = [];
    private readonly List<Renderer> renderers = [];
    private bool initialized;

    /// <summary>Seconds for which the effect stays hidden after it is enabled.</summary>
    public float delayTime;

    protected override void OnEnable()
    {
        if (!initialized)
        {
            initialized = true;
            GetComponentsInChildren(animators);
            GetComponentsInChildren(renderers);
        }

        Play(false);
        StartRoutine(Wait());
    }

    protected override void OnDisable() => StopRoutines();

    private IEnumerator Wait()
    {
        yield return new WaitSeconds(delayTime);
        Play(true);
    }

    private void Play(bool plays)
    {
        foreach (var animator in animators)
            if (animator) animator.Enabled = plays;
        foreach (var renderer in renderers)
        {
            if (!renderer) continue;
            renderer.Enabled = plays;
            if (renderer is not ParticleSystem particles) continue;
            if (plays) particles.Play();
            else particles.Stop(clears: true);
        }
    }
}
