namespace Engine.Rendering;

/// <summary>The air, the light and the light maps that a scene brings along.</summary>
/// <remarks>A scene that is added to others leaves theirs alone.</remarks>
[Exposed]
public sealed class SceneEnvironment : Behaviour
{
    [Exposed, Stored] public RenderSettings Settings { get; set; } = new();

    [Stored] public LightMap[] LightMaps { get; set; } = [];

    protected internal override void OnAdded()
    {
        if (GameObject.Scene != Scenes.Active) return;
        RenderSettings.Current = Settings;
        LightMap.All = LightMaps;
    }
}
