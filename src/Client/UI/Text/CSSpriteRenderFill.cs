using Engine.Graphics;
using Engine.Rendering;

namespace KX.Utility;

/// <summary>A progress bar in the world: a tiled sprite whose width changes with the fill amount.</summary>
[Exposed]
public sealed class CSSpriteRenderFill : Behaviour
{
    [Stored] private float mfillAmount = 1;

    /// <summary>The renderer of the sprite; by default, that on the same object.</summary>
    [Exposed] public SpriteRenderer? spriteRender;

    /// <summary>The local position that <see cref="Fill"/> gives the object when the whole sprite is visible.</summary>
    [Exposed] public Vector3 originLocalPosition;

    [Exposed] public Vector2 originSize = Vector2.One;

    /// <summary>The fixed point of the sprite: 0 for its left edge, 1 for its centre.</summary>
    [Exposed] public int anchor;

    /// <summary>The visible fraction of the width, from 0 to 1.</summary>
    [Exposed]
    public float fillAmount
    {
        get => mfillAmount;
        set
        {
            if (mfillAmount == value) return;
            mfillAmount = Math.Clamp(value, 0, 1);
            Fill();
        }
    }

    [Exposed]
    public Sprite? sprite
    {
        get => spriteRender.OrNull()?.Sprite;
        set
        {
            if (spriteRender) spriteRender!.Sprite = value;
        }
    }

    [Exposed]
    public void Fill()
    {
        if (!spriteRender) return;
        spriteRender!.Size = originSize with { X = originSize.X * mfillAmount };
        if (anchor == 0) Transform.LocalPosition = originLocalPosition with { X = originLocalPosition.X - (originSize.X * (1 - mfillAmount) * 0.5f) };
    }

    protected override void OnAdded()
    {
        if (!spriteRender && GetComponent<SpriteRenderer>() is { } own)
        {
            spriteRender = own;
            own.DrawMode = SpriteDrawMode.Tiled;
        }

        if (spriteRender) spriteRender!.Size = originSize with { X = originSize.X * mfillAmount };
    }
}
