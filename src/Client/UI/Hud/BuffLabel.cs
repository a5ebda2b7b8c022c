using Engine.UI;
using KX.Core;
using KX.Entites;
using Scripting;

namespace Velmora.Panel;

/// <summary>Whose buffs are listed.</summary>
[Exposed]
public enum BuffType
{
    PLAYER_BUFF = 0,
    TARGET_BUFF = 1,
}

/// <summary>Something that helps or hinders somebody for a while.</summary>
/// <param name="expTime">When it ends, by the server's time.</param>
public readonly record struct BuffInfo(string buffName, double expTime);

/// <summary>Lists the buffs of the hero, or of his target, with the seconds that are left of them.</summary>
[Exposed]
public class BuffLabel : View
{
    private static readonly char[] text = new char[512];

    private readonly List<BuffInfo> buffList = [];
    private Label? infoLabel;

    [Exposed] public BuffType buffType;

    [Exposed] public override string[] messages => ["UPDATE_PLAYER_BUFFS", "UPDATE_TARGET_BUFFS"];

    [Exposed]
    public override void OnMessage(IMessage message)
    {
        if (!GameObject.ActiveInHierarchy || message.name != messages[(int)buffType] || message.body is not LuaTable buffs) return;
        buffList.Clear();
        for (int i = 1; i <= buffs.Length; i++)
        {
            using var buff = buffs.Get<LuaTable>(i);
            if (buff is not null) buffList.Add(new BuffInfo(buff.Get("name", ""), buff.Get("time", 0.0) + buff.Get("lastTime", 0.0)));
        }

        OnFrame();
    }

    protected override void OnFirstFrame()
    {
        infoLabel = GetComponent<Label>();
        if (infoLabel) infoLabel!.Text = "";
    }

    /// <summary>While nobody sees it, it doesn't listen.</summary>
    protected override void OnEnable() => EntityMainPlayer.p.OrNull()?.CallLua("refreshBuffsInfo");

    protected override void OnFrame()
    {
        if (!infoLabel) return;
        int length = 0;
        foreach (var (name, end) in buffList)
        {
            // One that has just run out is seen for its last second.
            int left = (int)(end - ServerClock.Now);
            if (end - ServerClock.Now > -1 && text.AsSpan(length).TryWrite($"{name}<{left}> ", out int written)) length += written;
        }

        infoLabel!.Write(text.AsSpan(0, length));
    }
}
