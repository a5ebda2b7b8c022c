namespace KX.Game;

/// <summary>An effect component that needs a target, a source or a weapon.</summary>
/// <remarks>A single search for this interface finds out that an effect has no such component, like most.</remarks>
internal interface ITargetedEffect;
