using CustomPipeline;
using Engine.Rendering;

namespace KX;

/// <summary>The objects of a scene that lighting and fog are applied to. Missing or destroyed ones are skipped.</summary>
internal sealed record LitScene(RenderSettings Settings, GlobalSceneData? Data)
{
    private Light? sun;

    /// <summary>The light that a <see cref="SunLook"/> or a <see cref="SunDirection"/> is applied to.</summary>
    public Light? Light { get; init; }

    public bool IsShown => Settings == RenderSettings.Current && ReferenceEquals(Data, GlobalSceneData.Instance);

    public static LitScene FindCurrent() => new(RenderSettings.Current, GlobalSceneData.Instance);

    /// <summary>Returns the scene's own sun.</summary>
    /// <remarks>Remembers the sun once found. At night its intensity is 0, and a search would not find it again.</remarks>
    public Light? FindSun() => sun = Data.OrNull()?.shadowLight.OrNull() ?? sun.OrNull() ?? Light.FindSun(new LayerMask(KeywordIds.exceptUILayer));
}
