using KX.Entites;
using KX.Manager;
using Scripting;

namespace KX.Utility;

/// <summary>The name plate of a cutscene actor, which is known to the scripts only.</summary>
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
