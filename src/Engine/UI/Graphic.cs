using Engine.Graphics;
using Engine.UI.Layout;

namespace Engine.UI;

/// <summary>Base class of visible interface elements.</summary>
[Exposed]
public abstract class Graphic : RectBehaviour
{
    /// <summary>The colour, multiplied with that of the texture.</summary>
    [Exposed, Stored] public virtual Color Color { get; set => Change(ref field, value); } = Color.White;

    /// <summary>Whether the pointer can hit the element. Otherwise it hits what is behind.</summary>
    [Exposed, Stored] public bool RaycastTarget { get; set; } = true;

    /// <summary>A custom material; null for the standard one. Neighbouring elements share a draw call only if their materials are the same.</summary>
    [Exposed, Stored]
    public Material? Material
    {
        get;
        set
        {
            if (field == value) return;
            field = value;
            MarkMaterialDirty();
        }
    }

    /// <summary>The texture of the mesh; null for a plain colour.</summary>
    [Exposed] public virtual Texture? MainTexture => null;

    /// <summary>The canvas that draws the element, or drew it last; null before its first frame.</summary>
    [Exposed] public Canvas? Canvas { get; internal set; }

    /// <summary>A second colour factor. Unlike <see cref="Color"/>, it can be animated without rebuilding the mesh.</summary>
    public Color Tint
    {
        get;
        set
        {
            Drawn.TintChanged |= field != value;
            field = value;
        }
    } = Color.White;

    internal ElementMeshCache Drawn { get; } = new();

    internal virtual DrawKind DrawKind => DrawKind.Picture;

    // ---- Updates ---------------------------------------------------------------------------------------------

    /// <summary>Marks the mesh to be rebuilt before the next frame is drawn.</summary>
    [Exposed]
    public virtual void MarkMeshDirty() => Drawn.MeshChanged = true;

    [Exposed]
    public void MarkMaterialDirty()
    {
        Drawn.MeshChanged = true;
        Canvas.OrNull()?.MarkOrderDirty();
    }

    /// <summary>Whether the pointer hits the element at a point in local space.</summary>
    public virtual bool Hits(Vector2 point) => RectTransform.Rect.Contains(point);

    // ---- For derived classes ---------------------------------------------------------------------------------

    /// <summary>Adds the content of the element to an empty mesh, in local space.</summary>
    protected abstract void BuildMesh(UIMesh mesh);

    /// <summary>Adds parts to the mesh after all mesh effects, which must not modify them.</summary>
    protected virtual void FinishMesh(UIMesh mesh)
    {
    }

    /// <summary>Sets a field and, if the value differs, marks the mesh to be rebuilt. Returns whether it differs.</summary>
    protected bool Change<T>(ref T field, T value)
    {
        if (EqualityComparer<T>.Default.Equals(field, value)) return false;
        field = value;
        MarkMeshDirty();
        return true;
    }

    protected void MarkLayoutDirty() => LayoutSystem.MarkForRebuild(this);

    internal void Build(UIMesh mesh)
    {
        mesh.Clear();
        try
        {
            BuildMesh(mesh);
            var components = GameObject.Components;
            for (int i = 0; i < components.Count; i++)
                if (components[i] is MeshEffect { IsActiveAndEnabled: true } effect) effect.ModifyMesh(mesh);
            FinishMesh(mesh);
        }
        catch (Exception exception)
        {
            // The element stays invisible until its next change; the others are still drawn.
            mesh.Clear();
            Log.Exception(exception, this);
        }
    }

    protected internal override void OnEnable()
    {
        MarkMeshDirty();
        MarkLayoutDirty();
        CanvasRegistry.OnHierarchyChanged(RectTransform);
    }

    protected internal override void OnDisable()
    {
        MarkLayoutDirty();
        CanvasRegistry.OnHierarchyChanged(RectTransform);
    }
}
