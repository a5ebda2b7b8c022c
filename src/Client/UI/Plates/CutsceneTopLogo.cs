using KX.Entites;
using KX.Manager;
using Scripting;

namespace KX.Utility;

/// <summary>The name above an actor of a cutscene, whom only the scripts know.</summary>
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
