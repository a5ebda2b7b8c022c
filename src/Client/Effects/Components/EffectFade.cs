using Engine.Graphics;
using Engine.Rendering;

namespace KX.Utility;

/// <summary>Fades an effect in and out by the alpha of its materials.</summary>
public sealed class EffectFade : Behaviour
{
    private static readonly PropertyId tint = "_TintColor";
    private static readonly List<Renderer> found = [];

    private readonly List<(Material Material, Color Tint)> materials = [];
    private bool isCollected;
    private bool isPlaying;
    private float amount;
    private float from;
    private float to = 1;
    private float growth;
    private float progress;
    private Action? onFinished;

    /// <summary>Fades the effect from one opacity to another. Both are factors of the materials' alpha, from 0 to 1.</summary>
    /// <param name="duration">In seconds; 0 completes the fade at once.</param>
    public void Play(float from, float to, float duration, Action? onFinished = null)
    {
        (this.from, this.to, this.onFinished) = (from, to, onFinished);
        isCollected = false;
        isPlaying = !Mathx.Approximately(duration, 0);
        amount = isPlaying ? from : to;
        Sample();
        if (isPlaying) (growth, progress) = (1 / duration, 0);
        else onFinished?.Invoke();
    }

    /// <summary>Stops the fade at its current value, without calling the callback of <see cref="Play"/>.</summary>
    public void ResetFade()
    {
        onFinished = null;
        isPlaying = false;
        progress = 1;
        Sample();
    }

    protected override void OnFrame()
    {
        if (!isPlaying) return;
        progress += Time.DeltaTime * growth;
        amount = Mathx.Lerp(from, to, progress);
        Sample();
        if (progress <= 1) return;
        isPlaying = false;
        onFinished?.Invoke();
    }

    /// <summary>Restores the materials for the next use of the effect.</summary>
    protected override void OnDisable()
    {
        isPlaying = false;
        foreach (var (material, color) in materials)
            if (material) material.SetColor(tint, color);
        materials.Clear();
    }

    private void Sample()
    {
        if (materials.Count == 0 && !isCollected) Collect();
        foreach (var (material, color) in materials)
            if (material) material.SetColor(tint, color.WithAlpha(color.A * amount));
    }

    private void Collect()
    {
        isCollected = true;
        found.Clear();
        GetComponentsInChildren(found);
        foreach (var renderer in found)
            foreach (var material in renderer.Materials)
                if (material && material.HasProperty(tint)) materials.Add((material, material.GetColor(tint)));
    }
}
