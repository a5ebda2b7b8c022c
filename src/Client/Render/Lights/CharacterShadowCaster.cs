using Engine.Rendering;

namespace CustomPipeline;

/// <summary>Stands for the light that throws the sharp shadows of figures, within a box in front of its object.</summary>
public class CharacterShadowCaster : Behaviour
{
    /// <summary>Half the edge of the box.</summary>
    public float size = 5;
    public float near = 0.3f;
    public float far = 10;

    /// <summary>The one that counts: the last that was at work.</summary>
    public static CharacterShadowCaster? currentCaster { get; private set; }

    /// <summary>Whether there is one at work.</summary>
    internal static bool IsAtWork => currentCaster.OrNull() is { IsActiveAndEnabled: true };

    public Matrix4x4 GetViewMatrice() => Projection.View(Transform.Position, Transform.Rotation);

    public Matrix4x4 GetProjMatrice() => Projection.Orthographic(-size, size, -size, size, near, far);

    /// <summary>What of the world lies in the box, as the light sees it.</summary>
    internal ShadowSplit Split => new(new Vector4(Transform.Position, size)) { ViewProjection = GetViewMatrice() * GetProjMatrice() };

    protected override void OnEnable() => currentCaster = this;

    protected override void OnLateFrame() => currentCaster = this;
}
