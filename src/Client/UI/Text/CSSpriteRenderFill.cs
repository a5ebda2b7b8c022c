using Engine.Graphics;
using Engine.Rendering;

namespace KX.Utility;

/// <summary>Lets a sprite in the world grow and shrink with an amount.</summary>
[Exposed]
public sealed class CSSpriteRenderFill : Behaviour
{
    [Stored] private float mfillAmount = 1;

    /// <summary>The one on the same object unless it is set.</summary>
    [Exposed] public SpriteRenderer? spriteRender;

    /// <summary>Where the whole of it lies.</summary>
    [Exposed] public Vector3 originLocalPosition;

    [Exposed] public Vector2 originSize = Vector2.One;

    /// <summary>0 keeps the left edge in its place, 1 the middle.</summary>
    [Exposed] public int anchor;

    /// <summary>From 0 to 1.</summary>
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
