namespace Recipes.Creatures;

/// <summary>The animations that each creature has.</summary>
public enum CreatureMove
{
    Idle,
    Walk,
    Run,
    Attack,

    /// <summary>A ranged attack, for creatures that have one.</summary>
    Leap,
    Hit,
    Die,

    /// <summary>The spawn animation, in which it emerges from the mist.</summary>
    Born,
}
