/*
 * Draws collision shapes by adding renderers to the colliders' own objects: one Show gathers the
 * colliders, the other adds a renderer on first need and afterwards only switches it.
 */
using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;

namespace KX.Manager;

/// <summary>A debug view that renders the mesh colliders in objects with the tag "Collider", to find invisible walls.</summary>
internal static class ColliderOverlay
{
    private static readonly List<GameObject> marked = [];
    private static readonly List<MeshCollider> colliders = [];
    private static Material? green;

    public static void Show(bool show)
    {
        GameObject.FindAllWithTag("Collider", marked);
        foreach (var top in marked) top.GetComponentsInChildren(colliders, includeInactive: true);
        foreach (var collider in colliders) Show(collider, show);
        // Empties the shared lists, so that they keep no references to scene objects between
        // calls.
        marked.Clear();
        colliders.Clear();
    }

    private static void Show(MeshCollider collider, bool show)
    {
        var renderer = collider.GetComponent<MeshRenderer>();
        if (renderer is null)
        {
            // Hiding never creates a renderer, and a collider without a mesh is skipped.
            if (!show || collider.Mesh.OrNull() is not { } shape) return;
            renderer = collider.GameObject.AddComponent<MeshRenderer>();
            renderer.Mesh = MeshOf(shape);
            if (!green) green = new Material(Shader.Find("Engine/Lit")) { Color = Color.Green };
            renderer.SharedMaterial = green;
        }

        renderer.Enabled = show;
    }

    private static Mesh MeshOf(CollisionMesh shape)
    {
        var mesh = new Mesh { Vertices = shape.Vertices };
        mesh.SetTriangles(shape.Indices);
        // Only positions and triangles are copied, so the normals for lighting are computed here,
        // once both are set.
        mesh.RecalculateNormals();
        return mesh;
    }
}
