using KX.Const;
using KX.Utility;

namespace KX.Entites;

/// <summary>Something of the world that the server knows.</summary>
[Exposed]
public class Entity : DisplayEntity, IWalker
{
    /// <summary>Where the head is; the entity's own place as long as it has no body.</summary>
    [Exposed] public virtual Transform? headNode => positionAgent;

    /// <summary>Most can't jump.</summary>
    [Exposed] public virtual bool IsJumping() => false;

    // ---- What stops it ---------------------------------------------------------------------------------------

    public int GetMoveColliderLayer() => LayerDefine.MoveColliderLayers;

    public int GetMoveSkillLayer() => LayerDefine.MoveSkillCheckLayers;

    public int GetMapHeightColliderLayer() => LayerDefine.MapHeightColliderLayers;

    public int GetNotMoveWall() => LayerDefine.NotMoveWallLayers;
}
