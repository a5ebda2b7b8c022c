using Framework;

namespace KX.Game;

/// <summary>A piece of an effect that keeps something of one play, such as its target, or who wants to hear of it. Whoever plays the effect next is nothing to it.</summary>
internal interface IResettableEffect
{
    void ResetState();

    /// <summary>The piece is switched off. As long as somebody has the effect, it is only hidden.</summary>
    static void OnDisabled(IResettableEffect piece)
    {
        if (!PoolReturnListener.IsHostInUse((Component)piece)) piece.ResetState();
    }
}
