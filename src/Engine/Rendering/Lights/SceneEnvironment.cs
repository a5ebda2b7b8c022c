namespace Engine.Rendering;

/// <summary>The air, the light and the light maps that a scene brings along.</summary>
/// <remarks>A scene that is added to others leaves theirs alone, until it becomes the active one.</remarks>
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

    /// <summary>The light maps stay: things of other scenes know theirs by number.</summary>
    private void UseSettings()
    {
        if (GameObject.Scene == Scenes.Active) RenderSettings.Current = Settings;
    }
}
