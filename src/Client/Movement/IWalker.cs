namespace KX.Utility;

/// <summary>Who walks, jumps or flies, as far as the rules of movement ask: where it is, and what stops it.</summary>
public interface IWalker
{
    /// <summary>Carries its place; null while it has none.</summary>
    Transform? positionAgent { get; }

    Transform? headNode { get; }

    bool IsJumping();

    // ---- Sets of layers --------------------------------------------------------------------------------------

    /// <summary>What stops a step.</summary>
    int GetMoveColliderLayer();

    /// <summary>What stops a skill that moves its user.</summary>
    int GetMoveSkillLayer();

    /// <summary>What it can stand on.</summary>
    int GetMapHeightColliderLayer();

    /// <summary>What it never passes.</summary>
    int GetNotMoveWall();
}
