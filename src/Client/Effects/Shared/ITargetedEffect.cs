namespace KX.Game;

/// <summary>An effect component that needs a target, a source or a weapon.</summary>
/// <remarks>Most effects have none: one search for this interface then replaces a search for each type of component.</remarks>
internal interface ITargetedEffect;
