using KX.Entites;
using KX.Manager;
using Scripting;

namespace KX.Utility;

/// <summary>The name plate of a dropped item, which is described by a script table instead of an <see cref="Entity"/>.</summary>
[Exposed]
public sealed class DropItemTopLogo : TopLogo
{
    private LuaTable? itemproxy;

    [Exposed]
    public override bool Init(Entity? entity, bool topMost)
    {
        FindParts(topMost);
        return true;
    }

    [Exposed]
    public override void SetLuaProperty(LuaTable proxy)
    {
        itemproxy = proxy;
        Follow(proxy);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        itemproxy?.Dispose();
    }
}
