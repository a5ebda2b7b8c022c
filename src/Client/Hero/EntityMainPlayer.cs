using CustomPipeline;
using Engine.Graphics;
using KX.Core;

namespace KX.Entites;

/// <summary>The hero whom the player leads.</summary>
[Exposed]
public class EntityMainPlayer : MovableEntity
{
    private static readonly PropertyId positionId = KeywordStrings.MainPlayerPosition;

    /// <summary>The hero that is there now; null while there is none.</summary>
    [Exposed] public static EntityMainPlayer? p { get; private set; }

    protected override void OnAdded()
    {
        base.OnAdded();
        p = this;
        HeroPlace.Agent = positionAgent = Transform;
    }

    protected override void OnLateFrame() => ShaderGlobals.SetVector(positionId, new Vector4(positionAgent!.Position, 0));

    protected override void OnDestroy()
    {
        base.OnDestroy();
        if (!ReferenceEquals(p, this)) return;
        p = null;
        HeroPlace.Agent = null;
        ShaderGlobals.SetVector(positionId, default);
    }
}
