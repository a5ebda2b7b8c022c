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

    /// <summary>The contact point on the collider, in world space.</summary>
    public Vector3 Point { get; }

    /// <summary>The surface normal at the contact point; at an edge, the direction from there to the shape that hit it. Has length 1.</summary>
    public Vector3 Normal { get; }

    /// <summary>The distance that the ray or shape travelled before the hit.</summary>
    public float Distance { get; }

    /// <summary>The texture coordinate at the hit point, for a mesh collider whose mesh has them; otherwise zero.</summary>
    public Vector2 TextureCoordinate =>
        triangle >= 0 && Collider is MeshCollider mesh ? mesh.GetTextureCoordinate(triangle, Point) : Vector2.Zero;
}
