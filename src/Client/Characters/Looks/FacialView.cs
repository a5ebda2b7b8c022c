using KX.Core;
using Scripting;

namespace KX.Game;

/// <summary>The face that a player has made for himself: its shape, its colours, its eyes.</summary>
[Exposed]
public class FacialView : EntityView
{
    [Exposed] public override string[] messages => ["CHANGE_FACIAL_INFO"];

    public void Initialize(long entityId) => this.entityId = entityId;

    [Exposed]
    public void SetFacialInfo(LuaTable data)
    {
    }
}
