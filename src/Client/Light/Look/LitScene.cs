using CustomPipeline;
using Engine.Rendering;

namespace KX;

/// <summary>The objects of a scene that lighting and fog are applied to. Missing or destroyed ones are skipped.</summary>
/// <param name="Figures">A light for characters alone, in scenes that have one.</param>
internal sealed record LitScene(Light? Sun, Light? Figures, RenderSettings Settings, GlobalSceneData? Data)
{
    public bool IsShown => Settings == RenderSettings.Current && ReferenceEquals(Data, GlobalSceneData.Instance);

    /// <summary>Finds the objects of the current scene.</summary>
    /// <param name="known">The sun that was found before. At night its intensity is 0, and a search would not find it again.</param>
    /// <param name="look">The change to apply. Its lights are used if it contains any.</param>
    public static LitScene Find(in LookChange look, Light? known = null)
    {
        var data = GlobalSceneData.Instance;
        var sun = look.SunLight.OrNull() ?? data.OrNull()?.shadowLight.OrNull() ?? known.OrNull() ?? Light.FindSun(new LayerMask(KeywordIds.exceptUILayer));
        return new LitScene(sun, look.FigureLight, RenderSettings.Current, data);
    }
}
