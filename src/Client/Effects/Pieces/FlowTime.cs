using Engine.Graphics;
using Engine.Rendering;

namespace KX;

/// <summary>Lets a picture flow over its object from end to end, wait, and flow again.</summary>
public sealed class FlowTime : Behaviour
{
    private static readonly PropertyId flowId = "_FlowParams";

    /// <summary>How often it would pass in a second. The faster way sets the pace, the other one follows.</summary>
    public float xSpeed;
    public float ySpeed;
    public float xScale = 1;
    public float yScale = 1;

    /// <summary>How long it waits, as a multiple of the time that it flows.</summary>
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
