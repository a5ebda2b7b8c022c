using Scripting;

namespace KX.Game;

/// <summary>An effect that was requested, until its object has been returned to the pool.</summary>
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

    /// <summary>Called with the object of the effect when that has been placed.</summary>
    public Action<Transform?>? asyncCallBack { get; }

    public long effectId { get; }

    public EffectMountType mountType { get; }

    /// <summary>Whether the effect pauses during a hit stop of the entity's animation. Only read during one.</summary>
    public bool freezeWithAnimator => luaTable.Get("freezeWithAnimator", false);

    /// <summary>Seconds until it starts.</summary>
    public float delayTime { get; set; }

    /// <summary>Seconds from its start to its end.</summary>
    public float durationTime { get; set; }

    public bool isLoop { get; }

    public bool isPlaying { get; set; }

    /// <summary>Whether it has been stopped and is fading out.</summary>
    public bool isClosing { get; set; }

    /// <summary>Whether it has ended. It is removed from the list in the next frame.</summary>
    public bool isScraped { get; set; }

    /// <summary>Whether the effects of the body were hidden after this one was requested.</summary>
    public bool isHidden { get; set; }

    /// <summary>Null until it is loaded, and when loading has failed.</summary>
    public Transform? effectTrans { get; set; }

    /// <summary>The local rotation of its object before that was attached.</summary>
    public Quaternion ownRotation { get; set; }

    public EffectLoadTask? loadTask { get; set; }

    public DelayCloseEffect? delayCloseEffect => effectTrans.OrNull()?.GetComponent<DelayCloseEffect>();
}
