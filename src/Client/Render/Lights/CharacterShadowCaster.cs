using Engine.Rendering;

namespace CustomPipeline;

/// <summary>The viewpoint from which the high-resolution character shadows are rendered, and the box in front of it that they cover.</summary>
public class CharacterShadowCaster : Behaviour
{
    /// <summary>Half the width and height of the box that the character shadows cover, in metres.</summary>
    public float size = 5;
    public float near = 0.3f;
    public float far = 10;

    /// <summary>Metres by which the projection extends beyond <see cref="far"/>, to include all places that the shadows may reach.</summary>
    private float extension;

    /// <summary>The caster that was updated last, also after it was disabled or destroyed: see <see cref="HasActive"/>.</summary>
    public static CharacterShadowCaster? currentCaster { get; private set; }

    /// <summary>Whether the current caster exists and is active.</summary>
    internal static bool HasActive => currentCaster.OrNull() is { IsActiveAndEnabled: true };

    public Matrix4x4 GetViewMatrice() => Projection.View(Transform.Position, Transform.Rotation);

    public Matrix4x4 GetProjMatrice() => Projection.Orthographic(-size, size, -size, size, near, far + extension);

    /// <summary>Extends the projection to all places that the shadows may reach in this frame, and returns it as a shadow cascade.</summary>
    internal ShadowSplit Fit(CullingResults seen)
    {
        var middle = new Vector4(Transform.Position + (Transform.Forward * far), size);
        extension = seen.ReachBehind(middle, Transform.WorldMatrix);
        return new ShadowSplit(middle) { ViewProjection = GetViewMatrice() * GetProjMatrice() };
    }

    protected override void OnEnable() => currentCaster = this;

    protected override void OnLateFrame() => currentCaster = this;
}
