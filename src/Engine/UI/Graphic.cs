using Engine.Graphics;
using Engine.UI.Layout;

namespace Engine.UI;

/// <summary>An element of the interface that can be seen, and touched.</summary>
[Exposed]
public abstract class Graphic : RectBehaviour
{
    /// <summary>Multiplies what the element shows.</summary>
    [Exposed, Stored] public virtual Color Color { get; set => Change(ref field, value); } = Color.White;

    /// <summary>Whether the pointer can hit the element; what it can't hit lies open beneath.</summary>
    [Exposed, Stored] public bool RaycastTarget { get; set; } = true;

    /// <summary>Draws the element in its own way. Without one it is drawn together with its neighbours.</summary>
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

    /// <summary>The texture that the mesh shows; null for plain colour.</summary>
    [Exposed] public virtual Texture? MainTexture => null;

    /// <summary>The canvas that draws the element.</summary>
    [Exposed] public Canvas? Canvas { get; internal set; }

    /// <summary>A second factor that controls animate, without the mesh being built again.</summary>
    public Color Tint
    {
        get;
        set
        {
            Drawn.LookChanged |= field != value;
            field = value;
        }
    } = Color.White;

    internal DrawnElement Drawn { get; } = new();

    internal virtual DrawKind DrawKind => DrawKind.Picture;

    // ---- Asking for a new look -------------------------------------------------------------------------------

    /// <summary>The mesh is built again before the next picture.</summary>
    [Exposed]
    public virtual void MarkMeshDirty() => Drawn.MeshChanged = true;

    [Exposed]
    public void MarkMaterialDirty()
    {
        Drawn.MeshChanged = true;
        Canvas.OrNull()?.MarkOrderDirty();
    }

    /// <summary>Whether a point in the element's own space counts as touching it.</summary>
    public virtual bool Hits(Vector2 point) => RectTransform.Rect.Contains(point);

    // ---- For what is derived ---------------------------------------------------------------------------------

    /// <summary>Fills a mesh that is empty.</summary>
    protected abstract void BuildMesh(UIMesh mesh);

    /// <summary>Adds what must stay out of the effects' reach.</summary>
    protected virtual void FinishMesh(UIMesh mesh)
    {
    }

    /// <summary>Sets a value that the mesh depends on. False when it had that value already.</summary>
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
            // The element stays away until it changes; its neighbours are drawn.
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
