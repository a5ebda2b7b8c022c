using KX.Core;
using Scripting;

namespace KX.Game;

/// <summary>Hears where skills are going to strike. It shows nothing of its own: effects do.</summary>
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
