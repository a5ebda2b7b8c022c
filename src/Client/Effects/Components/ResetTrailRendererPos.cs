using Engine.Rendering;

namespace KX.Game;

/// <summary>Clears the trails of an effect when it is enabled, so that they don't begin at its last position.</summary>
public class ResetTrailRendererPos : Behaviour
{
    /// <summary>Seconds from enabling the effect until its trails start.</summary>
    public float delay;

    private readonly List<TrailRenderer> trailRenderers = [];
    private double curTime;
    private bool isEnable;

    protected override void OnAdded() => GetComponentsInChildren(trailRenderers, includeInactive: true);

    protected override void OnEnable()
    {
        curTime = Time.GameTime + delay;
        Begin(delay <= 0);
    }

    protected override void OnFrame()
    {
        if (!isEnable && Time.GameTime >= curTime) Begin(true);
    }

    protected override void OnDisable()
    {
        foreach (var trail in trailRenderers) trail.Clear();
    }

    private void Begin(bool shown)
    {
        isEnable = shown;
        foreach (var trail in trailRenderers)
        {
            trail.Clear();
            trail.Enabled = shown;
        }
    }
}
