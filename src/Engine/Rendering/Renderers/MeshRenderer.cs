using Engine.Graphics;

namespace Engine.Rendering;

/// <summary>Shows a mesh at its object's place.</summary>
[Exposed]
public sealed class MeshRenderer : Renderer
{
    private Mesh? mesh;

    /// <summary>The mesh, shared with whoever else shows it.</summary>
    [Exposed, Stored]
    public Mesh? Mesh
    {
        get => mesh;
        set => Change(ref mesh, value);
    }

    /// <summary>Whether cameras leave out what stands behind it: for few and large triangles without holes. Set it before the renderer becomes active.</summary>
    /// <remarks>With <see cref="ShadowCasting.ShadowsOnly"/> it is a plain body within a thing that is itself drawn finer.</remarks>
    [Stored] public bool HidesOthers { get; set; }

    protected internal override Mesh? DrawnMesh => mesh;
}
