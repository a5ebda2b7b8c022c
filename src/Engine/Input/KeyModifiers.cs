namespace Engine.Input;

/// <summary>The keys that change the meaning of others while they are held, left and right alike.</summary>
[Flags]
public enum KeyModifiers
{
    None = 0,
    Shift = 1,
    Control = 2,
    Alt = 4,
    Command = 8,
}
