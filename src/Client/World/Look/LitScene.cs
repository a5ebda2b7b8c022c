using CustomPipeline;
using Engine.Rendering;

namespace KX;

/// <summary>What the light and the air of a scene are set on. What is missing or gone is left out.</summary>
/// <param name="Figures">A light for figures alone, in scenes that have one.</param>
internal sealed record LitScene(Light? Sun, Light? Figures, RenderSettings Settings, GlobalSceneData? Data)
{
    public bool IsShown => Settings == RenderSettings.Current && ReferenceEquals(Data, GlobalSceneData.Instance);

    public static LitScene Find(in LookChange look)
    {
        var data = GlobalSceneData.Instance;
        return new LitScene(look.SunLight.OrNull() ?? data.OrNull()?.shadowLight.OrNull() ?? Light.FindSun(new LayerMask(KeywordIds.exceptUILayer)), look.FigureLight, RenderSettings.Current, data);
    }
}
