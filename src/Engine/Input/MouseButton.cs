/*
 * Numbers the mouse buttons; Mouse casts the values to its button indices.
 */
namespace Engine.Input;

[Exposed]
public enum MouseButton
{
    Left = 0,
    Right = 1,
    Middle = 2,
    Back = 3,
    Forward = 4,
}
