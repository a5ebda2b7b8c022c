namespace Engine.UI;

/// <summary>Base class of components that modify the mesh of the element on their object, each time it has been rebuilt.</summary>
[Exposed]
public abstract class MeshEffect : Behaviour
{
    [Exposed]
    public abstract void ModifyMesh(UIMesh mesh);

    /// <summary>Marks the element's mesh to be rebuilt, which applies the effect again.</summary>
    protected void MarkDirty()
    {
        if (GameObject && GetComponent<Graphic>() is { } graphic) graphic.MarkMeshDirty();
    }

    protected internal override void OnEnable() => MarkDirty();

    protected internal override void OnDisable() => MarkDirty();
}
