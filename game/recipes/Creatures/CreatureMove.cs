namespace Recipes.Creatures;

/// <summary>What every creature can do, each in its own way.</summary>
public enum CreatureMove
{
    Idle,
    Walk,
    Run,
    Attack,
    Hit,
    Die,

    /// <summary>Comes out of the mist.</summary>
    Born,
}
