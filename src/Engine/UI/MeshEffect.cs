namespace Engine.UI;

/// <summary>Changes the mesh of the element on its object, each time after that was built.</summary>
[Exposed]
public abstract class MeshEffect : Behaviour
{
    [Exposed]
    public abstract void ModifyMesh(UIMesh mesh);

    /// <summary>Lets the element build its mesh again, and with it this effect run.</summary>
    protected void MarkDirty()
    {
        if (GameObject && GetComponent<Graphic>() is { } graphic) graphic.MarkMeshDirty();
    }

    protected internal override void OnEnable() => MarkDirty();

    protected internal override void OnDisable() => MarkDirty();
}
