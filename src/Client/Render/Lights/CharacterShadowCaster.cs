using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Stands for the light that throws the sharp shadows of figures, within a box in front of its object.</summary>
public class CharacterShadowCaster : Behaviour
{
    /// <summary>Half the edge of the box.</summary>
    public float size = 5;
    public float near = 0.3f;
    public float far = 10;

    /// <summary>How much farther the light reaches: to wherever a shadow from within the box may fall.</summary>
    private float beyond;

    /// <summary>The one that counts: the last that was at work.</summary>
    public static CharacterShadowCaster? currentCaster { get; private set; }

    /// <summary>Whether there is one at work.</summary>
    internal static bool IsAtWork => currentCaster.OrNull() is { IsActiveAndEnabled: true };

    public Matrix4x4 GetViewMatrice() => Projection.View(Transform.Position, Transform.Rotation);

    public Matrix4x4 GetProjMatrice() => Projection.Orthographic(-size, size, -size, size, near, far + beyond);

    /// <summary>What of the world lies in the box, as the light sees it, and wherever its shadow may fall.</summary>
    internal ShadowSplit Fit(CullingResults seen)
    {
        var middle = new Vector4(Transform.Position + (Transform.Forward * far), size);
        beyond = seen.ReachBehind(middle, Transform.WorldMatrix);
        return new ShadowSplit(middle) { ViewProjection = GetViewMatrice() * GetProjMatrice() };
    }

    protected override void OnEnable() => currentCaster = this;

    protected override void OnLateFrame() => currentCaster = this;
}
