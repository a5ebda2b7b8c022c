namespace Engine.Physics;

/// <summary>The first hit of a raycast or sweep on one collider.</summary>
public readonly struct CastHit
{
    private readonly int triangle;

    internal CastHit(Collider collider, in Impact impact)
    {
        Collider = collider;
        Point = impact.Point;
        Normal = impact.Normal;
        Distance = impact.Distance;
        triangle = impact.Triangle;
    }

    public Collider Collider { get; }

    public GameObject GameObject => Collider.GameObject;

    /// <summary>The contact point.</summary>
    public Vector3 Point { get; }

    /// <summary>The direction from the touched surface to the shape, of length 1.</summary>
    public Vector3 Normal { get; }

    /// <summary>The distance that the shape travelled before the hit.</summary>
    public float Distance { get; }

    /// <summary>The texture coordinate at the hit point, for a mesh collider whose mesh has them; otherwise zero.</summary>
    public Vector2 TextureCoordinate =>
        triangle >= 0 && Collider is MeshCollider mesh ? mesh.GetTextureCoordinate(triangle, Point) : Vector2.Zero;
}
