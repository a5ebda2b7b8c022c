using Engine.Rendering;

namespace KX;

/// <summary>The colour, intensity and direction of one light, with overrides and transitions that don't affect other lights.</summary>
internal sealed class LightLayers(LitScene scene, Light light)
{
    private readonly LitScene scene = scene with { Light = light };
    private readonly LightingLayer<SunLook> look = new();
    private readonly LightingLayer<SunDirection> direction = new();

    /// <summary>The override that <see cref="ApplyOverride"/> will apply; null for the values of the scene.</summary>
    private (SunLook? Look, SunDirection? Direction) next;

    public bool IsIdle => look.IsIdle && direction.IsIdle;

    public bool IsFor(Light other) => ReferenceEquals(light, other);

    public void SetScene(in SunLook? newLook, in SunDirection? newDirection, float seconds)
    {
        look.SetScene(scene, newLook, seconds);
        direction.SetScene(scene, newDirection, seconds);
    }

    /// <summary>Adds an override, for <see cref="ApplyOverride"/> to apply. Its values replace those of earlier ones; null keeps them.</summary>
    public void AddOverride(in SunLook? newLook, in SunDirection? newDirection) => next = (newLook ?? next.Look, newDirection ?? next.Direction);

    /// <summary>Blends to the overrides that were added since the last call; without any, back to the values of the scene.</summary>
    public void ApplyOverride(float seconds)
    {
        look.Override(scene, next.Look, seconds);
        direction.Override(scene, next.Direction, seconds);
        next = default;
    }

    public void Update(float time)
    {
        look.Update(scene, time);
        direction.Update(scene, time);
    }

    /// <summary>Ends overrides and transitions at once, and restores the values of the scene.</summary>
    public void Restore()
    {
        look.RestoreScene(scene);
        direction.RestoreScene(scene);
    }
}
