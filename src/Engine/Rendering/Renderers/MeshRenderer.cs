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

    protected internal override Mesh? DrawnMesh => mesh;
}
