using Engine.Graphics;

namespace KX.Game;

/// <summary>Keeps what stored scenes say of a picture. Nothing reads it.</summary>
public class SpriteView : Behaviour
{
    public Sprite? sprite;
    public Sprite? _sprite;
    public Vector4 param;
}

/// <summary>Marks a path in stored scenes. Nothing follows it.</summary>
public class AnimationPath : Behaviour;
