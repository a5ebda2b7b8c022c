using Engine.Graphics;
using Engine.Rendering;

namespace KX;

/// <summary>Scrolls a texture across its object once, waits, and repeats that. Affects all objects that share the material.</summary>
public sealed class FlowTime : Behaviour
{
    private static readonly PropertyId flowId = "_FlowParams";

    /// <summary>The horizontal scroll speed. The texture crosses the object in 1 / max(xSpeed, ySpeed) seconds.</summary>
    public float xSpeed;
    public float ySpeed;
    public float xScale = 1;
    public float yScale = 1;

    /// <summary>The pause between two passes of the texture, as a multiple of a pass's duration.</summary>
    public float SpaceTime;

    private Renderer? targetRenderer;

    protected override void OnAdded() => targetRenderer = GetComponent<Renderer>();

    protected override void OnFrame()
    {
        if (targetRenderer.OrNull()?.SharedMaterial is not { } material) return;
        float speed = MathF.Max(xSpeed, ySpeed);
        float along = speed > 0 ? (float)(speed * Time.GameTime % (SpaceTime + 1)) : 0;
        material.SetVector(flowId, along < 1 && speed > 0 ? new Vector4(along * xSpeed / speed, along * ySpeed / speed, xScale, yScale) : default);
    }
}
