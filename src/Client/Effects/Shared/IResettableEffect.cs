using Framework;

namespace KX.Game;

/// <summary>An effect component with state that must be reset before the pooled effect is reused, such as its target or a callback.</summary>
internal interface IResettableEffect
{
    void ResetState();

    /// <summary>Must be called when the component is disabled. Resets it, unless the effect is still in use and only hidden.</summary>
    static void OnDisabled(IResettableEffect piece)
    {
        if (!PoolReturnListener.IsHostInUse((Component)piece)) piece.ResetState();
    }
}
