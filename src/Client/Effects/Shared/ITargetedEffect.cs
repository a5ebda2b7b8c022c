namespace KX.Game;

/// <summary>An effect component that needs a target, a source or a weapon.</summary>
/// <remarks>Most effects have no such component. A single search for this interface then replaces one for each type.</remarks>
internal interface ITargetedEffect;
