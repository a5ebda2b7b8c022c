namespace Recipes.Creatures;

/// <summary>The animations of a creature.</summary>
public enum CreatureMove
{
    Idle,
    Walk,
    Run,
    Attack,

    /// <summary>A leap at a distant target. Only the creeper has it.</summary>
    Leap,
    Hit,
    Die,

    /// <summary>The spawn animation, in which the creature emerges from the mist.</summary>
    Born,
}
