using Engine.Graphics;

namespace KX.Game;

/// <summary>Keeps the sprite data of stored scenes. Nothing reads it.</summary>
public class SpriteView : Behaviour
{
    public Sprite? sprite;
    public Sprite? _sprite;
    public Vector4 param;
}

/// <summary>A marker component of stored scenes. Has no function.</summary>
public class AnimationPath : Behaviour;
