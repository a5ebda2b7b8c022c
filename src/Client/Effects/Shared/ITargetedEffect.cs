namespace KX.Game;

/// <summary>An effect component that needs a target, a source or a weapon.</summary>
/// <remarks>Most effects have none, which a single search for this interface finds out.</remarks>
internal interface ITargetedEffect;
