namespace Recipes.Creatures;

/// <summary>What every creature can do, each in its own way.</summary>
public enum CreatureMove
{
    Idle,
    Walk,
    Run,
    Attack,

    /// <summary>An attack from afar, for those who have one.</summary>
    Leap,
    Hit,
    Die,

    /// <summary>Comes out of the mist.</summary>
    Born,
}
