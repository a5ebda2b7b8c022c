using KX.Core;
using Scripting;

namespace KX.Game;

/// <summary>Receives the areas that skills are about to hit, and ignores them: effects show these areas.</summary>
public class WarnAreaView : View
{
    public override string[] messages => ["SHOW_SKILL_AREA"];

    public override void OnMessage(IMessage message)
    {
        ShowWarnArea(message.body as LuaTable);
        message.handled = true;
    }

    public void ShowWarnArea(LuaTable? info)
    {
    }
}
