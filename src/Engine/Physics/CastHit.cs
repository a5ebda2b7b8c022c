namespace Engine.Physics;

/// <summary>What a ray or a moving shape met first on one collider.</summary>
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

    /// <summary>Where the surfaces touch.</summary>
    public Vector3 Point { get; }

    /// <summary>The direction from the touched surface to the shape, of length 1.</summary>
    public Vector3 Normal { get; }

    /// <summary>How far the shape travelled until then.</summary>
    public float Distance { get; }

    /// <summary>The texture coordinate at the point, on a mesh collider whose mesh has some; else zero.</summary>
    public Vector2 TextureCoordinate =>
        triangle >= 0 && Collider is MeshCollider mesh ? mesh.GetTextureCoordinate(triangle, Point) : Vector2.Zero;
}
