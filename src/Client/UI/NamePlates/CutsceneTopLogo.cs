using KX.Entites;
using KX.Manager;
using Scripting;

namespace KX.Utility;

/// <summary>The name plate of a cutscene actor, which is described by a script table instead of an <see cref="Entity"/>.</summary>
[Exposed]
public sealed class CutsceneTopLogo : TopLogo
{
    [Exposed]
    public override bool Init(Entity? entity, bool topMost)
    {
        FindParts(topMost);
        return true;
    }

    [Exposed] public override void SetLuaProperty(LuaTable proxy) => Follow(proxy);
}
