namespace Engine.Input;

/// <summary>Modifier keys. The left and the right one have the same value.</summary>
[Flags]
public enum KeyModifiers
{
    None = 0,
    Shift = 1,
    Control = 2,
    Alt = 4,
    Command = 8,
}
