/*
 * Sets up a portal on creation: position first, then scale, then model.
 */
using Scripting;

namespace KX.Entites;

/// <summary>A portal. Scripts define where it leads.</summary>
[Exposed]
public class EntityPortal : Entity
{
    public override void OnCreateEntity(LuaTable proxy)
    {
        base.OnCreateEntity(proxy);
        StandWhereTold();
        // Without a "scale" field, the agent's scale is 1.
        positionAgent!.LocalScale = GetField("scale", Vector3.One);
        CreateModelView();
        ChangeModel(proxy);
    }
}
