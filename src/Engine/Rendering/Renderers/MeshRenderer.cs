using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Draws a mesh at the position of its object.</summary>
[Exposed]
public sealed class MeshRenderer : Renderer
{
    private Mesh? mesh;

    /// <summary>The mesh, which other renderers may share.</summary>
    [Exposed, Stored]
    public Mesh? Mesh
    {
        get => mesh;
        set => Change(ref mesh, value);
    }

    /// <summary>Whether the mesh is an occluder for occlusion culling. It needs few, large triangles and no holes. Takes effect when the object
    /// becomes active.</summary>
    /// <remarks>In a detailed object, use an additional simple mesh, made invisible by <see cref="ShadowCasting.ShadowsOnly"/>.</remarks>
    [Stored] public bool HidesOthers { get; set; }

    protected internal override Mesh? DrawnMesh => mesh;
}
