namespace Engine.UI.Tweens;

/// <summary>What a tween does at its end. The values are stored.</summary>
[Exposed]
public enum TweenStyle
{
    /// <summary>Stops after one run, or after the number of runs in <see cref="BaseTween.loop"/>.</summary>
    Once = 0,

    /// <summary>Restarts, endlessly unless a number of loops is set.</summary>
    Loop = 1,

    /// <summary>Alternates its direction, endlessly unless a number of loops is set.</summary>
    PingPong = 2,
}

/// <summary>The clock of a tween. The values are stored.</summary>
[Exposed]
public enum TweenClock
{
    /// <summary>Follows the time scale of the game, and stops while it is paused.</summary>
    GameTime = 0,
    RealTime = 1,
}
