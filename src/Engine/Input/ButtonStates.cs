namespace Engine.Input;

/// <summary>Pressed, released and held state of a set of keys or buttons in this frame.</summary>
/// <remarks>A short tap between two frames isn't lost: the button counts as pressed and as released, but not as held.</remarks>
internal sealed class ButtonStates(int count)
{
    private const byte Held = 1;
    private const byte Pressed = 2;
    private const byte Released = 4;

    private readonly byte[] current = new byte[count];
    private readonly byte[] coming = new byte[count];

    public bool IsHeld(int button) => Is(button, Held);

    public bool WasPressed(int button) => Is(button, Pressed);

    public bool WasReleased(int button) => Is(button, Released);

    public bool AnyHeld => Any(Held);

    public bool AnyPressed => Any(Pressed);

    public void Press(int button)
    {
        if ((uint)button >= (uint)coming.Length || (coming[button] & Held) != 0) return;
        coming[button] |= Held | Pressed;
    }

    public void Release(int button)
    {
        if ((uint)button >= (uint)coming.Length || (coming[button] & Held) == 0) return;
        coming[button] = (byte)((coming[button] & ~Held) | Released);
    }

    /// <summary>Resets <see cref="WasPressed"/>, so that later readers in this frame don't see the press.</summary>
    public void Take(int button) => current[button] &= Held | Released;

    public void BeginFrame()
    {
        coming.CopyTo(current, 0);
        for (int i = 0; i < coming.Length; i++) coming[i] &= Held;
    }

    public void Reset()
    {
        Array.Clear(current);
        Array.Clear(coming);
    }

    private bool Is(int button, byte state) => (uint)button < (uint)current.Length && (current[button] & state) != 0;

    private bool Any(byte state)
    {
        foreach (byte button in current)
            if ((button & state) != 0) return true;
        return false;
    }
}
