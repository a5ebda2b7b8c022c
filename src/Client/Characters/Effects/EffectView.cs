using System.Collections;
using Addons.Pooling;
using Engine.Rendering;
using Framework;
using KX.Const;
using KX.Core;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>Plays effects on one object, such as an entity, each as its Lua table describes it.</summary>
public class EffectView : View
{
    private const string EFF_PREFIX = "effect/prefabs/";
    private const string EFF_POSTFIX = ".prefab";

    private static readonly List<IResettableEffect> memories = [];

    private readonly List<EffectData> effects = [];
    private readonly DeferredCallbacks callbacks = new();
    private EffectAnchors? anchors;
    private TaskQueuedScheduler? modelLoader;
    private int modelRootVersion;

    /// <summary>Whether the entity has been removed. Effects that are loaded afterwards are detached from its model, too.</summary>
    private bool isDetached;
    private bool isOver;

    public Transform? modelRoot => anchors?.ModelRoot;

    /// <summary>A transform that follows the position of the model, but not its rotation.</summary>
    public Transform? positionRoot => anchors?.PositionRoot;

    /// <summary>Raised for each effect that ends, with its key and its id. A handler may play the same effect again.</summary>
    public Action<string, long>? onDestroyEffect { get; set; }

    public virtual void InitEffect(
        Transform? modelRoot, Transform? positionRoot, Func<string, Transform?>? getBoneFunc, Func<int, string, Transform?>? getWeaponBoneFunc)
    {
        if (!positionRoot) positionRoot = modelRoot.OrNull()?.Find("positionRoot").OrNull() ?? CreatePositionRoot();
        anchors = new EffectAnchors(Transform, modelRoot, positionRoot, getBoneFunc, getWeaponBoneFunc);
        modelLoader = modelRoot.OrNull()?.GetOrAddComponent<TaskQueuedScheduler>();
        modelRootVersion = 0;
    }

    internal Transform? FindBone(string name) => name.Length > 0 ? anchors?.GetBone?.Invoke(name) : null;

    private Transform CreatePositionRoot()
    {
        var root = new GameObject("positionRoot").Transform;
        root.SetParent(Transform, keepWorldPlacement: false);
        return root;
    }

    // ---- Start -----------------------------------------------------------------------------------------------

    /// <summary>
    /// Plays an effect. Returns its object; null if it can't be loaded, or is loaded later because of "isAsync" or "delay" in the table. With
    /// "isNoNeedNewCreate", returns the object of a current effect with this key instead.
    /// </summary>
    /// <param name="asyncCallBack">
    /// Called when a new effect's object has been placed, or with null when loading fails. Not called if the effect ends before.
    /// </param>
    public Transform? PlayEffect(string key, LuaTable effect, Action<Transform?>? asyncCallBack)
    {
        if (isOver) return null;
        if (effect.Get("isNoNeedNewCreate", false) && effects.Find(one => one.stage == EffectStage.Playing && one.key == key) is { } known)
            return known.effectTrans;
        var data = new EffectData(key, effect, asyncCallBack);
        effects.Add(data);
        if (data.delayTime <= 0) Begin(data);
        return data.effectTrans;
    }

    private void Begin(EffectData data)
    {
        data.stage = EffectStage.Playing;
        if (!data.luaTable.Get("isAsync", false))
        {
            Show(data, LoadEffect(data.luaTable));
        }
        else if (modelLoader && FindPath(data.luaTable, out string name, out string path))
        {
            data.loadTask = new EffectLoadTask(path, name) { Dropped = () => End(data) };
            modelLoader.PushTask(data.loadTask, _ => data.stage != EffectStage.Ended, _ =>
            {
                if (data.stage != EffectStage.Ended) Show(data, data.loadTask.modelObj.OrNull()?.Transform);
            });
        }
        else
        {
            Show(data, null);
        }
    }

    /// <summary>Rents the inactive object of an effect from the pool. Loads the prefab synchronously if needed; null when that fails.</summary>
    public virtual Transform? LoadEffect(LuaTable effect) =>
        FindPath(effect, out string name, out string path) ? Facade.GetManager<ResourcesManager>().SpawnInactive(name, path)?.Transform : null;

    private static bool FindPath(LuaTable effect, out string name, out string path)
    {
        name = effect.Get("effectEx", effect.Get("effect", ""));
        path = effect.Get("pathEx", effect.Get("path", ""));
        if (name.Length == 0 || path.Length == 0)
        {
            GameLog.LogError(nameof(EffectView), $"Effect resources data error! {{{name}, {path}}}");
            return false;
        }

        path = effect.Get("isModel", false) ? path + EFF_POSTFIX : EFF_PREFIX + path + EFF_POSTFIX;
        PlayedContent.Add("", path);
        return true;
    }

    private void Show(EffectData data, Transform? effectTrans)
    {
        if (effectTrans && data.luaTable.Get("createNewInstance", false)) effectTrans = CopyUnpooled(data, effectTrans);
        data.effectTrans = effectTrans;
        if (effectTrans)
        {
            data.ownRotation = effectTrans.LocalRotation;
            effectTrans.GameObject.GetOrAddComponent<PoolReturnListener>().Released = () => End(data);
            effectTrans.ChangeLayersRecursively(data.mountType == EffectMountType.UICamera ? LayerDefine.LAYER_UI : LayerDefine.LAYER_DEFAULT);
            EffectPlacement.Place(effectTrans, data.luaTable, data.mountType, anchors!);
            if (isDetached) Detach(effectTrans);

            // Its components start from the position at which they are enabled.
            effectTrans.GameObject.SetActive(!data.isHidden);
            // A script callback of a component may have ended the effect.
            if (data.stage == EffectStage.Ended) return;
            if (data.luaTable.Get("trail", false)) ClearTrails(effectTrans);
            EffectTargets.Apply(effectTrans, data.luaTable, this, () => data.stage != EffectStage.Ended);
        }
        else
        {
            GameLog.LogWarning($"effectTrans is null,{data.key}");
        }

        using var change = callbacks.Begin();
        callbacks.Raise(() =>
        {
            // An earlier callback may have ended it.
            if (!effectTrans || data.stage != EffectStage.Ended) data.asyncCallBack?.Invoke(effectTrans);
        });
        if (!effectTrans) End(data);
    }

    /// <summary>Creates a copy of an effect's object that isn't pooled, and returns the original to its pool.</summary>
    private static Transform CopyUnpooled(EffectData data, Transform effectTrans)
    {
        var copy = GameObject.InstantiateAsleep(effectTrans.GameObject).Transform;
        ReturnToPool(data, effectTrans);
        return copy;
    }

    private static void ClearTrails(Transform effectTrans)
    {
        var trails = new List<TrailRenderer>();
        effectTrans.GameObject.GetComponentsInChildren(trails);
        foreach (var trail in trails) trail.Clear();
    }

    // ---- End -------------------------------------------------------------------------------------------------

    public void StopEffect(string key) => Stop(one => one.key == key);

    public void StopEffectById(long id) => Stop(one => one.effectId == id);

    public void DestroyAllEffect()
    {
        using var change = callbacks.Begin();
        foreach (var data in effects.ToArray()) End(data);
    }

    private void Stop(Predicate<EffectData> isMeant)
    {
        using var change = callbacks.Begin();
        foreach (var data in effects.FindAll(isMeant)) Close(data);
    }

    /// <summary>Defers the callbacks to scripts until the result is disposed, so that the caller can finish its own change first.</summary>
    internal DeferredCallbacks.Change DeferCallbacks() => callbacks.Begin();

    /// <summary>Ends all effects: those attached to the camera or to another entity would not be destroyed with this object.</summary>
    protected override void OnDestroy()
    {
        isOver = true;
        DestroyAllEffect();
        base.OnDestroy();
    }

    /// <summary>Fades an effect out by its <see cref="DelayCloseEffect"/>. Ends it at once if it has none, or is fading out already.</summary>
    private void Close(EffectData data)
    {
        if (data is { stage: EffectStage.Waiting or EffectStage.Playing, delayCloseEffect: { delayCloseTime: > 0 } closing })
        {
            (data.stage, data.durationTime) = (EffectStage.Closing, closing.delayCloseTime);
            closing.CloseMesh();
            return;
        }

        End(data);
    }

    /// <summary>Ends an effect at once, returns its object to the pool, and notifies the scripts. All effects end here.</summary>
    private void End(EffectData data)
    {
        if (data.stage == EffectStage.Ended) return;
        data.stage = EffectStage.Ended;
        using var change = callbacks.Begin();
        callbacks.Raise(() => onDestroyEffect?.Invoke(data.key, data.effectId));
        if (data.effectTrans) data.effectTrans.GameObject.GetComponent<PoolReturnListener>()!.Released = null;
        ReturnToPool(data, data.effectTrans);
        if (data.effectTrans)
        {
            data.effectTrans.LocalRotation = data.ownRotation;
            // Disabled components were not notified of the end.
            data.effectTrans.GameObject.GetComponentsInChildren(memories, includeInactive: true);
            foreach (var piece in memories) piece.ResetState();
            memories.Clear();
        }

        data.effectTrans = null;
    }

    private static void ReturnToPool(EffectData data, Transform? effectTrans)
    {
        if (data.loadTask is not { } load)
        {
            Facade.GetManager<ResourcesManager>().DespawnGameObject(effectTrans.OrNull()?.GameObject);
            return;
        }

        (data.loadTask, load.Dropped) = (null, null);
        load.Destroy();
    }

    // ---- Update ----------------------------------------------------------------------------------------------

    protected override void OnLateFrame()
    {
        if (effects.Count > 0) effects.RemoveAll(static one => one.stage == EffectStage.Ended);
        if (!modelRoot || !positionRoot) return;
        if (modelRoot.Version != modelRootVersion)
        {
            modelRootVersion = modelRoot.Version;
            positionRoot.Position = modelRoot.Position;
        }

        // Effects that a callback plays are advanced from the next frame on. Otherwise a short effect that restarts itself would never let this
        // frame end.
        for (int i = 0, count = effects.Count; i < count; i++)
            if (effects[i].stage != EffectStage.Ended && !(isInFrameFreeze && effects[i].freezeWithAnimator)) Advance(effects[i]);
    }

    private void Advance(EffectData data)
    {
        // The effect has been hidden since, and its models are active again.
        if (data is { stage: EffectStage.Closing, delayCloseEffect: { IsSetDelay: false } closing }) closing.CloseMesh();
        if (data.stage == EffectStage.Waiting)
        {
            data.delayTime -= Time.DeltaTime;
            if (data.delayTime <= 0) Begin(data);
        }
        else if (!data.isLoop || data is { stage: EffectStage.Closing, delayCloseEffect.delayInnoreLoop: true })
        {
            data.durationTime -= Time.DeltaTime;
            if (data.durationTime <= 0) Close(data);
        }
    }

    // ---- Current effects -------------------------------------------------------------------------------------

    public Transform? GetEffect(long instanceId) => Find(one => one.effectId == instanceId)?.effectTrans;

    public Transform? GetEffectByKey(string key) => Find(one => one.key == key)?.effectTrans;

    /// <summary>Returns a current effect that meets a condition, or null. One that is fading out is returned only if there is no other.</summary>
    private EffectData? Find(Predicate<EffectData> isMeant)
    {
        EffectData? closing = null;
        foreach (var one in effects)
        {
            if (one.stage == EffectStage.Ended || !isMeant(one)) continue;
            if (one.stage != EffectStage.Closing) return one;
            closing ??= one;
        }

        return closing;
    }

    /// <summary>Whether an effect with this key, current or fading out, still uses the object.</summary>
    internal bool IsShowing(string key, Transform effectTrans)
    {
        foreach (var one in effects)
            if (one.key == key && one.effectTrans == effectTrans) return true;
        return false;
    }

    /// <summary>Changes the target, speed and delay of the flying particles of the effect with this id.</summary>
    public void UpdateParticlesFlyInfo(long instanceId, LuaTable info)
    {
        if (GetEffect(instanceId) is { } effectTrans && effectTrans) EffectTargets.SetParticleTarget(effectTrans, info, this);
    }

    /// <summary>Hides the current effects, except those with the mount type World, Camera, UICamera or FollowBoneHeight.</summary>
    public virtual void HideEffect() => SetVisible(false);

    /// <summary>Shows the hidden effects again, except those with the mount type Local: they stay hidden until they end.</summary>
    public virtual void ShowEffect() => SetVisible(true);

    private void SetVisible(bool visible)
    {
        foreach (var one in effects.FindAll(static one => one.stage != EffectStage.Ended && IsOnBody(one.mountType)))
        {
            one.isHidden = !visible;
            if (one.effectTrans && !(visible && one.mountType == EffectMountType.Local)) one.effectTrans.GameObject.SetActive(visible);
        }
    }

    private static bool IsOnBody(EffectMountType type) =>
        type is not (EffectMountType.World or EffectMountType.Camera or EffectMountType.FollowBoneHeight or EffectMountType.UICamera);

    private int renderLevel = 1;

    /// <summary>Sets the quality level. A change from or to level 3 unloads the unused pooled prefabs; the level has no other effect.</summary>
    public void SetEffectRenderLevel(int renderLevel)
    {
        if (this.renderLevel != renderLevel && (this.renderLevel == 3 || renderLevel == 3)) Facade.GetManager<SpawnPool>().ClearUnusedPrefabPool();
        this.renderLevel = renderLevel;
    }

    // ---- Removal of the entity -------------------------------------------------------------------------------

    /// <summary>The longest time that a removed entity waits for its effects, in seconds.</summary>
    private const float Timeout = 5;

    /// <summary>
    /// Returns the seconds until the last effect ends or starts to fade out, at most 5. Ignores looping effects. Effects that haven't started
    /// count as 5.
    /// </summary>
    public float GetShowEffectMaxDurationTime()
    {
        float most = 0;
        foreach (var one in effects)
            if (one.stage != EffectStage.Ended) most = MathF.Max(most, one.stage == EffectStage.Waiting ? Timeout : one.isLoop ? 0 : one.durationTime);
        return MathF.Min(most, Timeout);
    }

    /// <summary>Moves all effects of a removed entity to the <see cref="positionRoot"/>, where they stay visible while its model is hidden.</summary>
    public void SetShowEffectParentToPositionRoot()
    {
        isDetached = true;
        foreach (var one in effects)
            if (one.effectTrans) Detach(one.effectTrans);
    }

    private void Detach(Transform effectTrans)
    {
        if (!positionRoot) return;
        effectTrans.SetParent(positionRoot);
        effectTrans.LocalScale = Vector3.One;
    }

    // ---- Hit stop --------------------------------------------------------------------------------------------

    private bool isInFrameFreeze;
    private Routine? frameFreezeRoutine;

    public bool FrameFreeze(float duration)
    {
        frameFreezeRoutine?.Stop();
        if (IsActiveAndEnabled) frameFreezeRoutine = StartRoutine(Freeze(duration));
        return true;
    }

    public void StartFrameFreeze() => isInFrameFreeze = true;

    public void StopFrameFreeze() => isInFrameFreeze = false;

    protected override void OnDisable() => StopFrameFreeze();

    private IEnumerator Freeze(float duration)
    {
        StartFrameFreeze();
        yield return new WaitSeconds(duration);
        StopFrameFreeze();
    }
}
