using Engine.Physics;

namespace Engine.Navigation;

/// <summary>Converts colliders to triangles for the navigation mesh builder.</summary>
internal static class ColliderGeometry
{
    /// <summary>The number of sides of the prism that replaces a sphere or capsule.</summary>
    private const int Sides = 10;

    /// <summary>Adds the enabled colliders of an object and its active children, even outside a scene. Leaves out triggers, character
    /// controllers and simulated bodies.</summary>
    public static void Add(NavigationMeshBuilder builder, GameObject root, LayerMask layers)
    {
        var colliders = new List<Collider>();
        root.GetComponentsInChildren(colliders);
        foreach (var collider in colliders)
        {
            if (!collider.Enabled || collider.IsTrigger || collider is CharacterController || !layers.Contains(collider.GameObject.Layer)) continue;
            if (collider.GetComponentInParent<RigidBody>() is { IsKinematic: false }) continue;
            collider.Fit();
            if (collider is not MeshCollider mesh) builder.AddSolid(collider.Solid);
            else if (mesh.ScaledMesh.OrNull() is { } fitted) builder.AddTriangles(fitted.Vertices, fitted.Indices, mesh.ScaledMeshMatrix);
        }
    }

    /// <summary>Returns the triangles of a solid's surface, three vertices each. A prism stands for a sphere or capsule.</summary>
    public static Vector3[] Triangulate(Solid solid) => solid.Kind == SolidKind.Box ? TriangulateBox(solid) : TriangulateRound(solid);

    private static Vector3[] TriangulateBox(in Solid box)
    {
        var triangles = new List<Vector3>(36);
        AddSides(triangles, box.Center, box.X, box.Y, box.Z);
        AddSides(triangles, box.Center, box.Y, box.Z, box.X);
        AddSides(triangles, box.Center, box.Z, box.X, box.Y);
        return [.. triangles];
    }

    /// <summary>Adds the two faces of a box that are perpendicular to an axis.</summary>
    /// <param name="axis">The vector from the centre of the box to one of the faces.</param>
    /// <param name="u">Half an edge of the faces; <paramref name="v"/> is half of the other edge.</param>
    private static void AddSides(List<Vector3> triangles, Vector3 center, Vector3 axis, Vector3 u, Vector3 v)
    {
        if (Vector3.Dot(Vector3.Cross(u, v), axis) < 0) v = -v;
        AddSquare(triangles, center + axis, u, v);
        AddSquare(triangles, center - axis, v, u);
    }

    private static void AddSquare(List<Vector3> triangles, Vector3 middle, Vector3 u, Vector3 v) =>
        triangles.AddRange([middle - u - v, middle + u - v, middle + u + v, middle - u - v, middle + u + v, middle - u + v]);

    /// <summary>Approximates a sphere, or a capsule in any orientation, by an upright prism that is open at the bottom.</summary>
    private static Vector3[] TriangulateRound(in Solid solid)
    {
        var bounds = solid.Bounds;
        var half = bounds.Extents;
        var triangles = new List<Vector3>(Sides * 12);
        var top = bounds.Center with { Y = bounds.Max.Y };
        var bottom = bounds.Center with { Y = bounds.Min.Y };
        for (int i = 0; i < Sides; i++)
        {
            var from = Around(i);
            var to = Around(i + 1);
            triangles.AddRange([top, top + from, top + to]);
            triangles.AddRange([bottom + from, bottom + to, top + to, bottom + from, top + to, top + from]);
        }

        return [.. triangles];

        Vector3 Around(int side)
        {
            var (sine, cosine) = MathF.SinCos(side * MathF.Tau / Sides);
            return new Vector3(sine * half.X, 0, cosine * half.Z);
        }
    }
}
