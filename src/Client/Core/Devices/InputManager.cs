namespace KX.Manager;

/// <summary>Will pass the gestures of the interface on to whoever moves and looks.</summary>
[Exposed]
public class InputManager
{
}
