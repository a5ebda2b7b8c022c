using System.Text;

namespace Engine.Input;

/// <summary>A keyboard event: a key press or its repetition, or an entered character.</summary>
/// <param name="Key">The key, or <see cref="Key.None"/> for an entered character.</param>
/// <param name="Character">The entered character; for a key, the character on it in the player's keyboard layout.</param>
/// <param name="Modifiers">The modifier keys held when the key was pressed; none for an entered character.</param>
public readonly record struct KeyStroke(Key Key, Rune Character, KeyModifiers Modifiers)
{
    public bool IsText => Key == Key.None;
}
