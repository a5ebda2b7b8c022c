using Scripting;

namespace KX.Game;

/// <summary>The stages of an effect, in their order. An effect can end from each of them.</summary>
internal enum EffectStage
{
    /// <summary>The delay before its start isn't over.</summary>
    Waiting,

    /// <summary>It plays, or is still loading.</summary>
    Playing,

    /// <summary>It fades out, because it was stopped or its duration is over.</summary>
    Closing,

    /// <summary>It has ended, and the <see cref="EffectView"/> removes it from its list in the next update.</summary>
    Ended,
}

/// <summary>The state of one requested effect, until its object has been returned to the pool.</summary>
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
        // The table is read again when the effect starts. Until then, scripts may reuse it for other effects.
        this.luaTable = delayTime > 0 || luaTable.Get("isAsync", false) ? luaTable.Copy() : luaTable;
    }

    public string key { get; }

    public LuaTable luaTable { get; }

    /// <summary>Called when the effect's object has been placed, or with null when loading fails. Not called if the effect ends before.</summary>
    public Action<Transform?>? asyncCallBack { get; }

    public long effectId { get; }

    public EffectMountType mountType { get; }

    /// <summary>Whether a hit stop of the entity pauses <see cref="delayTime"/> and <see cref="durationTime"/>.</summary>
    public bool freezeWithAnimator => luaTable.Get("freezeWithAnimator", false);

    /// <summary>The remaining seconds until the effect starts.</summary>
    public float delayTime { get; set; }

    /// <summary>The remaining seconds until the effect fades out or ends. For a looping effect, only counted while it fades out.</summary>
    public float durationTime { get; set; }

    public bool isLoop { get; }

    public EffectStage stage { get; set; }

    /// <summary>Whether the effect stays inactive when it is loaded, because the view has hidden its effects.</summary>
    public bool isHidden { get; set; }

    /// <summary>The object of the effect. Null until it is loaded, when loading has failed, and after the end.</summary>
    public Transform? effectTrans { get; set; }

    /// <summary>The local rotation of the effect's object before it was placed. Restored at the end, since the object is pooled.</summary>
    public Quaternion ownRotation { get; set; }

    public EffectLoadTask? loadTask { get; set; }

    public DelayCloseEffect? delayCloseEffect => effectTrans.OrNull()?.GetComponent<DelayCloseEffect>();
}
