using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Projects a texture onto the objects in front of it (a decal), such as a blob shadow or a mark on the ground.</summary>
/// <remarks>
/// The visible opaque objects in its view are drawn again with its material, which gets the projection as the global matrix "_Projector".
/// </remarks>
[Exposed]
public sealed class Projector : Behaviour
{
    private static readonly List<Projector> all = [];

    internal static IReadOnlyList<Projector> All => all;

    [Exposed, Stored] public Material? Material { get; set; }

    [Exposed, Stored] public float Near { get; set; } = 0.1f;

    [Exposed, Stored] public float Far { get; set; } = 100;

    /// <summary>The vertical angle of the projection in degrees.</summary>
    [Exposed, Stored] public float FieldOfView { get; set; } = 60;

    [Exposed, Stored] public float Aspect { get; set; } = 1;

    [Exposed, Stored] public bool IsOrthographic { get; set; }

    /// <summary>Half the height of an orthographic projection.</summary>
    [Exposed, Stored] public float OrthographicSize { get; set; } = 10;

    [Exposed, Stored] public LayerMask IgnoredLayers { get; set; } = LayerMask.None;

    /// <summary>The view-projection matrix: from world space to clip space, whose range -1 to 1 the texture covers.</summary>
    public Matrix4x4 Matrix => Projection.View(Transform.Position, Transform.Rotation) * (IsOrthographic
        ? Projection.Orthographic(-OrthographicSize * Aspect, OrthographicSize * Aspect, -OrthographicSize, OrthographicSize, Near, Far)
        : Projection.Perspective(FieldOfView, Aspect, Near, Far));

    protected internal override void OnEnable() => all.Add(this);

    protected internal override void OnDisable() => all.Remove(this);
}
