using Scripting;

namespace KX.Entites;

/// <summary>Leads elsewhere. The scripts know where to.</summary>
[Exposed]
public class EntityPortal : Entity
{
    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        StandWhereTold();
        positionAgent!.LocalScale = GetField("scale", Vector3.One);
        CreateModelView();
        ChangeModel(proxy);
    }
}
