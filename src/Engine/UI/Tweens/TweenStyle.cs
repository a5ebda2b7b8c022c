namespace Engine.UI.Tweens;

/// <summary>What a tween does when it has come to its end.</summary>
[Exposed]
public enum TweenStyle
{
    /// <summary>Stays there; with more than one loop it starts anew.</summary>
    Once = 0,

    /// <summary>Starts anew, for ever unless a number of loops is set.</summary>
    Loop = 1,

    /// <summary>Goes back the way it came, and on like that.</summary>
    PingPong = 2,
}

/// <summary>The time that a tween runs by.</summary>
[Exposed]
public enum TweenClock
{
    /// <summary>Stands still while the game does.</summary>
    GameTime = 0,
    RealTime = 1,
}
