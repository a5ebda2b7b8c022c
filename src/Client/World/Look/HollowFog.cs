/*
 * Carries the four height fog values of a scene's Data as one look that can be read, blended
 * toward another and written back.
 */
namespace KX;

/// <summary>The fog that lies in the hollows. Its scene's <see cref="GlobalSceneData"/> shows it.</summary>
[Record]
public record struct HollowFog : ILook<HollowFog>
{
    public float heightFogStart;
    public float heightFogEnd;
    public float heightFogRoot;
    public Color heightFogColor;

    /// <summary>
    /// Without Data the result is all zeros, a placeholder that Show does not write anywhere while
    /// Data is still missing.
    /// </summary>
    static HollowFog ILook<HollowFog>.Read(LitScene scene) => scene.Data.OrNull() is not { } data ? default : new HollowFog
    {
        heightFogStart = data.heightStart,
        heightFogEnd = data.heightEnd,
        heightFogRoot = data.rootHeight,
        heightFogColor = data.heightFogColor,
    };

    readonly void ILook<HollowFog>.Show(LitScene scene)
    {
        if (scene.Data.OrNull() is { } data) (data.heightStart, data.heightEnd, data.rootHeight, data.heightFogColor) = (heightFogStart, heightFogEnd, heightFogRoot, heightFogColor);
    }

    readonly HollowFog ILook<HollowFog>.Toward(in HollowFog target, float t) => Look.Lerp(this, target, t);
}
