using Engine.Rendering;

namespace CustomPipeline;

/// <summary>The light source of the high-resolution character shadows, and the box in front of its object that they cover.</summary>
public class CharacterShadowCaster : Behaviour
{
    /// <summary>Half the width and height of the box, in metres.</summary>
    public float size = 5;
    public float near = 0.3f;
    public float far = 10;

    /// <summary>How far the projection extends beyond <see cref="far"/>, so that it includes all places that a shadow from the box may reach.</summary>
    private float extension;

    /// <summary>The caster that the pipeline uses: the last one that was active.</summary>
    public static CharacterShadowCaster? currentCaster { get; private set; }

    /// <summary>Whether there is an active caster.</summary>
    internal static bool HasActive => currentCaster.OrNull() is { IsActiveAndEnabled: true };

    public Matrix4x4 GetViewMatrice() => Projection.View(Transform.Position, Transform.Rotation);

    public Matrix4x4 GetProjMatrice() => Projection.Orthographic(-size, size, -size, size, near, far + extension);

    /// <summary>Returns the shadow volume for this frame: the box as seen from the light, extended to all places that its shadows may reach.</summary>
    internal ShadowSplit Fit(CullingResults seen)
    {
        var middle = new Vector4(Transform.Position + (Transform.Forward * far), size);
        extension = seen.ReachBehind(middle, Transform.WorldMatrix);
        return new ShadowSplit(middle) { ViewProjection = GetViewMatrice() * GetProjMatrice() };
    }

    protected override void OnEnable() => currentCaster = this;

    protected override void OnLateFrame() => currentCaster = this;
}
