using CustomPipeline;
using Engine.Rendering;

namespace KX;

/// <summary>The objects of a scene that lighting and fog are applied to. Missing or destroyed ones are skipped.</summary>
/// <param name="SceneSun">The scene's own sun.</param>
internal sealed record LitScene(Light? SceneSun, RenderSettings Settings, GlobalSceneData? Data)
{
    /// <summary>The light that is changed as the sun: the scene's own, or one chosen by an override.</summary>
    public Light? Sun { get; private init; } = SceneSun;

    /// <summary>A light for characters alone, in scenes that have one.</summary>
    public Light? Figures { get; private init; }

    public bool IsShown => Settings == RenderSettings.Current && ReferenceEquals(Data, GlobalSceneData.Instance);

    public static LitScene FindCurrent() => new(FindSun(null), RenderSettings.Current, GlobalSceneData.Instance);

    /// <summary>Returns the scene with another light as its <see cref="Sun"/>; null for the scene's own sun.</summary>
    public LitScene WithSun(Light? chosen)
    {
        var own = FindSun(SceneSun);
        return this with { SceneSun = own, Sun = chosen.OrNull() ?? own };
    }

    public LitScene WithFigures(Light? chosen) => this with { Figures = chosen };

    /// <param name="known">The sun that was found before. At night its intensity is 0, and a search would not find it again.</param>
    private static Light? FindSun(Light? known) =>
        GlobalSceneData.Instance.OrNull()?.shadowLight.OrNull() ?? known.OrNull() ?? Light.FindSun(new LayerMask(KeywordIds.exceptUILayer));
}
