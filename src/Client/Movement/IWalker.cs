namespace KX.Utility;

/// <summary>A moving entity, as far as the collision rules need it: its position, and the layers that block it.</summary>
public interface IWalker
{
    /// <summary>The transform with the entity's position; null until the entity has one.</summary>
    Transform? positionAgent { get; }

    Transform? headNode { get; }

    bool IsJumping();

    // ---- Layer masks -----------------------------------------------------------------------------------------

    /// <summary>Layers that block a step.</summary>
    int GetMoveColliderLayer();

    /// <summary>Layers that block root motion, skills that move or teleport their user, and jumps that interrupt a navigation.</summary>
    int GetMoveSkillLayer();

    /// <summary>Layers on which the entity can stand.</summary>
    int GetMapHeightColliderLayer();

    /// <summary>Layers of walls that stop every skill that moves its user, even a teleport skill when a path leads around them.</summary>
    int GetNotMoveWall();
}
