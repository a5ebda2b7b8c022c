using Engine.Input;

namespace Engine.UI.Events;

/// <summary>Keyboard navigation: moves the selection, and sends submit and cancel events to the selected element.</summary>
internal sealed class KeyNavigator(EventSystem system)
{
    private readonly UIEvent data = new();

    public void Process()
    {
        // During text input, all keys belong to the field.
        if (TextEntry.IsOn) return;
        for (int i = 0; i < Keyboard.Strokes.Length; i++)
        {
            Follow(Keyboard.Strokes[i]);
            if (!TextEntry.IsOn) continue;
            // The remaining keys belong to the input field that was just selected.
            Keyboard.DropStrokes(i + 1);
            return;
        }
    }

    private void Follow(in KeyStroke stroke)
    {
        data.Renew();
        switch (stroke.Key)
        {
            case Key.Tab:
                system.IsByKeys = true;
                Controls.Selectable.SelectNext(system, backwards: (stroke.Modifiers & KeyModifiers.Shift) != 0);
                break;
            case Key.Left: Move(-Vector2.UnitX); break;
            case Key.Right: Move(Vector2.UnitX); break;
            case Key.Up: Move(Vector2.UnitY); break;
            case Key.Down: Move(-Vector2.UnitY); break;
            case Key.Return or Key.PadEnter or Key.Space:
                system.IsByKeys = true;
                UIEvents.Send(system.Selected, EventKind.Submit, data);
                break;
            case Key.Escape: UIEvents.SendUpwards(system.Selected, EventKind.Cancel, data); break;
        }
    }

    /// <summary>Sends a move event to the selected element, if there is one.</summary>
    private void Move(Vector2 direction)
    {
        if (!system.Selected) return;
        system.IsByKeys = true;
        UIEvents.Send(system.Selected, EventKind.Move, new MoveEvent(direction));
    }
}
