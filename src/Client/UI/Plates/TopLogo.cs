using KX.Core;
using KX.Entites;
using Scripting;

namespace KX.Manager;

/// <summary>A plate with a name that floats above an entity.</summary>
[Exposed]
public class TopLogo : View
{
    /// <summary>From the entity's place to the plate.</summary>
    [Exposed][Runtime] public Vector3 offset;

    [Runtime] public Transform? topLogoTransform;
    [Runtime] public Transform? scalerTransform;
    [Runtime] public Transform? entityTransform;

    public virtual Entity? entity { get; set; }

    public bool topMost { get; set; }

    /// <summary>Ties the plate to an entity. False when it belongs to it already.</summary>
    [Exposed]
    public virtual bool Init(Entity? entity, bool topMost)
    {
        if (entity == this.entity) return false;
        this.entity = entity;
        entityTransform = entity.OrNull()?.positionAgent;
        FindParts(topMost);
        return true;
    }

    [Exposed]
    public virtual void SetLuaProperty(LuaTable proxy)
    {
    }

    [Exposed] public void Unregister() => TopLogoDepthSort.UnregisterTopLogo(this);

    protected void FindParts(bool topMost)
    {
        topLogoTransform = Transform;
        scalerTransform = Transform.Find("Scaler");
        this.topMost = topMost;
    }

    /// <summary>Ties the plate to what a table of the scripts describes: its "trans", and how high above that, its "topLogoOffset".</summary>
    protected void Follow(LuaTable proxy)
    {
        entityTransform = proxy.Get<Transform>("trans");
        offset = Vector3.UnitY * proxy.Get("topLogoOffset", 0f);
        TopLogoDepthSort.RegisterTopLogo(this);
    }

    protected override void OnDestroy()
    {
        Unregister();
        base.OnDestroy();
        entity = null;
    }
}
