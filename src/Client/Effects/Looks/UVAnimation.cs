using Engine.Graphics;
using Engine.Rendering;

namespace KX.Game;

/// <summary>Scrolls the main texture of its object's renderer.</summary>
public class UVAnimation : Behaviour
{
    private static readonly PropertyId tint = "_TintColor";

    /// <summary>Whether the animation uses the scaled game time, so that it pauses with the game.</summary>
    public bool pauseTimer;
    public Vector2 uvDefaultTiling = Vector2.One;
    public Vector2 uvDefaultOffset;

    /// <summary>The scroll speed in texture widths and heights per second.</summary>
    public Vector2 uvOffsetSpeed;
    public Color matDefaultColor = Color.White;

    /// <summary>Whether the texture scrolls forever. Otherwise it stops when the offset reaches one texture width or height.</summary>
    public bool bIsLoop;
    public Renderer? _renderer;

    private Material? mat;
    private Vector2 offset;
    private bool isOver;

    protected override void OnAdded()
    {
        if (GetComponent<Renderer>() is { } own) _renderer = own;
        else Enabled = false;
        mat = _renderer.OrNull()?.Material;
        if (mat) mat.SetColor(tint, matDefaultColor);
    }

    protected override void OnEnable()
    {
        (offset, isOver) = (uvDefaultOffset, false);
        if (!mat) return;
        mat.MainTextureScale = uvDefaultTiling;
        mat.MainTextureOffset = offset;
    }

    protected override void OnFrame()
    {
        if (!mat || isOver || uvOffsetSpeed == Vector2.Zero) return;
        offset += uvOffsetSpeed * (pauseTimer ? Time.DeltaTime : Time.UnscaledDeltaTime);
        offset = new Vector2(Wrap(offset.X), Wrap(offset.Y));
        mat.MainTextureOffset = offset;
    }

    private float Wrap(float offset)
    {
        if (MathF.Abs(offset) <= 1) return offset;
        isOver = !bIsLoop;
        return offset - MathF.Sign(offset);
    }
}
