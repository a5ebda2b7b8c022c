namespace KX.Utility;

/// <summary>A moving entity, as far as the collision rules need it: its position, and the layers that block it.</summary>
public interface IWalker
{
    /// <summary>The transform with its position; null while it has none.</summary>
    Transform? positionAgent { get; }

    Transform? headNode { get; }

    bool IsJumping();

    // ---- Layer masks -----------------------------------------------------------------------------------------

    /// <summary>Layers that block a step.</summary>
    int GetMoveColliderLayer();

    /// <summary>Layers that block a skill that moves its user.</summary>
    int GetMoveSkillLayer();

    /// <summary>Layers that it can stand on.</summary>
    int GetMapHeightColliderLayer();

    /// <summary>Layers that always block it.</summary>
    int GetNotMoveWall();
}
