using Scripting;

namespace KX.Game;

/// <summary>One effect that was asked for, until its object has gone back.</summary>
internal sealed class EffectData(string key, LuaTable luaTable, Action<Transform?>? asyncCallBack)
{
    public string key { get; } = key;

    public LuaTable luaTable { get; } = luaTable;

    /// <summary>Gets its object when that has its place.</summary>
    public Action<Transform?>? asyncCallBack { get; } = asyncCallBack;

    public long effectId { get; } = luaTable.Get("instanceId", 0L);

    public EffectMountType mountType { get; } = (EffectMountType)luaTable.Get("mountType", 0);

    /// <summary>It stands still together with its owner's body.</summary>
    public bool freezeWithAnimator { get; } = luaTable.Get("freezeWithAnimator", false);

    /// <summary>Seconds until it begins.</summary>
    public float delayTime { get; set; } = luaTable.Get("delay", 0f);

    /// <summary>Seconds until it ends, from its beginning on.</summary>
    public float durationTime { get; set; } = luaTable.Get("duration", 0f);

    public bool isLoop { get; } = luaTable.Get("duration", 0f) <= 0;

    public bool isPlaying { get; set; }

    /// <summary>It is over, and on no list from the next frame on.</summary>
    public bool isScraped { get; set; }

    /// <summary>Null before it is there, and when there is none.</summary>
    public Transform? effectTrans { get; set; }

    public EffectLoadTask? loadTask { get; set; }

    public DelayCloseEffect? delayCloseEffect => effectTrans.OrNull()?.GetComponent<DelayCloseEffect>();
}
