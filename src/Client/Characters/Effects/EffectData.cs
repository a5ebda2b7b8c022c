using Scripting;

namespace KX.Game;

/// <summary>One effect that was asked for, until its object has gone back.</summary>
internal sealed class EffectData
{
    public EffectData(string key, LuaTable luaTable, Action<Transform?>? asyncCallBack)
    {
        (this.key, this.asyncCallBack) = (key, asyncCallBack);
        effectId = luaTable.Get("instanceId", 0L);
        mountType = (EffectMountType)luaTable.Get("mountType", 0);
        delayTime = luaTable.Get("delay", 0f);
        durationTime = luaTable.Get("duration", 0f);
        isLoop = durationTime <= 0;
        // It is read again when the effect starts. Scripts use one table for several effects.
        this.luaTable = delayTime > 0 || luaTable.Get("isAsync", false) ? luaTable.Copy() : luaTable;
    }

    public string key { get; }

    public LuaTable luaTable { get; }

    /// <summary>Gets its object when that has its place.</summary>
    public Action<Transform?>? asyncCallBack { get; }

    public long effectId { get; }

    public EffectMountType mountType { get; }

    /// <summary>It stands still together with its owner's body. Only asked while that does.</summary>
    public bool freezeWithAnimator => luaTable.Get("freezeWithAnimator", false);

    /// <summary>Seconds until it begins.</summary>
    public float delayTime { get; set; }

    /// <summary>Seconds until it ends, from its beginning on.</summary>
    public float durationTime { get; set; }

    public bool isLoop { get; }

    public bool isPlaying { get; set; }

    /// <summary>It has been stopped, and vanishes.</summary>
    public bool isClosing { get; set; }

    /// <summary>It is over, and on no list from the next frame on.</summary>
    public bool isScraped { get; set; }

    /// <summary>Whether the effects of the body were hidden after this one was requested.</summary>
    public bool isHidden { get; set; }

    /// <summary>Null before it is there, and when there is none.</summary>
    public Transform? effectTrans { get; set; }

    /// <summary>How its object is turned by itself, before it hangs on anything.</summary>
    public Quaternion ownRotation { get; set; }

    public EffectLoadTask? loadTask { get; set; }

    public DelayCloseEffect? delayCloseEffect => effectTrans.OrNull()?.GetComponent<DelayCloseEffect>();
}
