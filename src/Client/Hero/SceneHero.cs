/*
 * Publishes the figure's transform through HeroPlace for as long as the figure exists, and hands
 * its position to the shaders in each late frame.
 */
using CustomPipeline;
using Engine.Graphics;
using KX.Core;

namespace KX.Game;

/// <summary>Says that a figure of the scene is the hero.</summary>
public sealed class SceneHero : Behaviour
{
    private static readonly PropertyId positionId = KeywordStrings.MainPlayerPosition;

    protected override void OnAdded() => HeroPlace.Agent = Transform;

    protected override void OnLateFrame() => ShaderGlobals.SetVector(positionId, new Vector4(Transform.Position, 0));

    protected override void OnDestroy()
    {
        // Another figure may have registered since; its transform and shader position must then
        // stay.
        if (!ReferenceEquals(HeroPlace.Agent, Transform)) return;
        HeroPlace.Agent = null;
        ShaderGlobals.SetVector(positionId, default);
    }
}
