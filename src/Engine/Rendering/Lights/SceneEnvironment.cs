namespace Engine.Rendering;

/// <summary>The render settings and light maps that are stored with a scene.</summary>
/// <remarks>An additively loaded scene applies its settings only when it becomes the active one, and never its light maps.</remarks>
[Exposed]
public sealed class SceneEnvironment : Behaviour
{
    [Exposed, Stored] public RenderSettings Settings { get; set; } = new();

    [Stored] public LightMap[] LightMaps { get; set; } = [];

    protected internal override void OnAdded()
    {
        Scenes.ActiveChanged += UseSettings;
        if (GameObject.Scene != Scenes.Active) return;
        RenderSettings.Current = Settings;
        LightMap.All = LightMaps;
    }

    protected internal override void OnDestroy() => Scenes.ActiveChanged -= UseSettings;

    /// <summary>Applies the render settings when the scene becomes active. Keeps the current light maps: objects of other scenes use them.</summary>
    private void UseSettings()
    {
        if (GameObject.Scene == Scenes.Active) RenderSettings.Current = Settings;
    }
}
