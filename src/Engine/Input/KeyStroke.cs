using System.Text;

namespace Engine.Input;

/// <summary>One step of typing: a key that went down, also by repeating, or a character that was written.</summary>
/// <param name="Key">The key, or <see cref="Key.None"/> for a written character.</param>
/// <param name="Character">The written character; for a key, what it bears in the player's layout (Ctrl+A is where the A is).</param>
/// <param name="Modifiers">What was held at that moment.</param>
public readonly record struct KeyStroke(Key Key, Rune Character, KeyModifiers Modifiers)
{
    public bool IsText => Key == Key.None;
}
