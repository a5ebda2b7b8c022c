namespace KX;

/// <summary>Height fog, which lies in valleys and hollows. The scene's <see cref="GlobalSceneData"/> applies it.</summary>
[Record]
public record struct HollowFog : ILightingSetting<HollowFog>
{
    public float heightFogStart;
    public float heightFogEnd;
    public float heightFogRoot;
    public Color heightFogColor;

    /// <summary>Returns the current scene's height fog in another colour; null when the scene has no settings for it.</summary>
    /// <param name="fog">The new colour. Its alpha is ignored.</param>
    internal static HollowFog? OfCurrentScene(Color fog) =>
        GlobalSceneData.Instance.OrNull() is { } data ? ReadFrom(data) with { heightFogColor = fog.WithAlpha(data.heightFogColor.A) } : null;

    static HollowFog ILightingSetting<HollowFog>.Read(LitScene scene) => scene.Data.OrNull() is { } data ? ReadFrom(data) : default;

    private static HollowFog ReadFrom(GlobalSceneData data) => new()
    {
        heightFogStart = data.heightStart,
        heightFogEnd = data.heightEnd,
        heightFogRoot = data.rootHeight,
        heightFogColor = data.heightFogColor,
    };

    readonly void ILightingSetting<HollowFog>.Show(LitScene scene)
    {
        if (scene.Data.OrNull() is { } data) (data.heightStart, data.heightEnd, data.rootHeight, data.heightFogColor) = (heightFogStart, heightFogEnd, heightFogRoot, heightFogColor);
    }

    readonly HollowFog ILightingSetting<HollowFog>.Lerp(in HollowFog target, float t) => Look.Lerp(this, target, t);
}
