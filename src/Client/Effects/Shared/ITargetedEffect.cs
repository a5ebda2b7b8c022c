namespace KX.Game;

/// <summary>A piece of an effect that has to be told whom it flies to, what it joins or whose things it shows.</summary>
/// <remarks>Most effects have none, which one look for all kinds finds out.</remarks>
internal interface ITargetedEffect;
