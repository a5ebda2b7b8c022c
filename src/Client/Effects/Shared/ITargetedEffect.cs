namespace KX.Game;

/// <summary>An effect component that needs a target, a source or a weapon.</summary>
/// <remarks>Most effects have no such component, which a single search for this interface finds out.</remarks>
internal interface ITargetedEffect;
