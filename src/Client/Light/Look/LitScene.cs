using CustomPipeline;
using Engine.Rendering;

namespace KX;

/// <summary>What the light and the air of a scene are set on. What is missing or gone is left out.</summary>
/// <param name="Figures">A light for figures alone, in scenes that have one.</param>
internal sealed record LitScene(Light? Sun, Light? Figures, RenderSettings Settings, GlobalSceneData? Data)
{
    public bool IsShown => Settings == RenderSettings.Current && ReferenceEquals(Data, GlobalSceneData.Instance);

    /// <param name="known">The sun so far. At night it does not shine, and could not be found again.</param>
    public static LitScene Find(in LookChange look, Light? known = null)
    {
        var data = GlobalSceneData.Instance;
        var sun = look.SunLight.OrNull() ?? data.OrNull()?.shadowLight.OrNull() ?? known.OrNull() ?? Light.FindSun(new LayerMask(KeywordIds.exceptUILayer));
        return new LitScene(sun, look.FigureLight, RenderSettings.Current, data);
    }
}
