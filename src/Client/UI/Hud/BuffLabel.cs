using Engine.UI;
using KX.Core;
using KX.Entites;
using Scripting;

namespace Velmora.Panel;

/// <summary>The entity whose buffs a <see cref="BuffLabel"/> lists.</summary>
[Exposed]
public enum BuffType
{
    PLAYER_BUFF = 0,
    TARGET_BUFF = 1,
}

/// <summary>A temporary effect on an entity, helpful or harmful.</summary>
/// <param name="expTime">The server time at which the buff ends, in seconds.</param>
public readonly record struct BuffInfo(string buffName, double expTime);

/// <summary>A label that lists the buffs of the hero or of the hero's target, with the remaining seconds.</summary>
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

    /// <summary>Requests the current buffs from the hero's scripts, since an inactive label ignores updates.</summary>
    protected override void OnEnable() => EntityMainPlayer.p.OrNull()?.CallLua("refreshBuffsInfo");

    protected override void OnFrame()
    {
        if (!infoLabel) return;
        int length = 0;
        foreach (var (name, end) in buffList)
        {
            // A buff that has just ended stays visible for one more second.
            int left = (int)(end - ServerClock.Now);
            if (end - ServerClock.Now > -1 && text.AsSpan(length).TryWrite($"{name}<{left}> ", out int written)) length += written;
        }

        infoLabel!.Write(text.AsSpan(0, length));
    }
}
