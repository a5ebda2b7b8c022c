using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Throws a picture onto whatever stands before it: a blob of shadow, a mark on the ground.</summary>
/// <remarks>Everything solid in its box is drawn once more with its material, which finds its place in the picture by the global matrix "_Projector".</remarks>
[Exposed]
public sealed class Projector : Behaviour
{
    private static readonly List<Projector> all = [];

    internal static IReadOnlyList<Projector> All => all;

    [Exposed, Stored] public Material? Material { get; set; }

    [Exposed, Stored] public float Near { get; set; } = 0.1f;

    [Exposed, Stored] public float Far { get; set; } = 100;

    /// <summary>The height of the cone in degrees.</summary>
    [Exposed, Stored] public float FieldOfView { get; set; } = 60;

    [Exposed, Stored] public float Aspect { get; set; } = 1;

    [Exposed, Stored] public bool IsOrthographic { get; set; }

    /// <summary>Half the height of the box.</summary>
    [Exposed, Stored] public float OrthographicSize { get; set; } = 10;

    [Exposed, Stored] public LayerMask IgnoredLayers { get; set; } = LayerMask.None;

    /// <summary>Takes the world to -1..1 in the picture.</summary>
    public Matrix4x4 Matrix => Projection.View(Transform.Position, Transform.Rotation) * (IsOrthographic
        ? Projection.Orthographic(-OrthographicSize * Aspect, OrthographicSize * Aspect, -OrthographicSize, OrthographicSize, Near, Far)
        : Projection.Perspective(FieldOfView, Aspect, Near, Far));

    protected internal override void OnEnable() => all.Add(this);

    protected internal override void OnDisable() => all.Remove(this);
}
