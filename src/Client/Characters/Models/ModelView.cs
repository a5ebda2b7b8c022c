using Engine.Rendering;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>Shows the model, the equipment and the mount of a character or object. Lua tables describe them.</summary>
[Exposed]
public class ModelView : EntityView
{
    private static readonly string[] partKeys = ["head", "body", "arm", "leg", "foot"];

    private readonly DeferredCallbacks callbacks = new();
    private ModelContext context = null!;
    private ModelDescription? wanted;
    private ModelView? ridden;

    /// <summary>The parent that the mount gets back when the character dismounts.</summary>
    private Transform? mountParent;

    /// <summary>The numbers of the last change that was requested, and of the last one that is complete.</summary>
    private int lastChange, lastFinished;

    [Exposed] public override string[] messages => ["MODEL_CHANGED", "CHANGE_EQUIPS_MODEL"];

    /// <summary>The entity that the model belongs to; null for a model that is only displayed.</summary>
    [Exposed] public IModelOwner? entity { get; set; }

    /// <summary>Whether the requested model is a modular character. All other models are in one piece.</summary>
    [Exposed] public bool isAvatarModel => wanted?.isAvatar ?? false;

    /// <summary>The id of the requested model, or of a modular character's skeleton; 0 when no model is requested.</summary>
    [Exposed] public int physiqueId => wanted is null ? 0 : wanted.isAvatar ? wanted.physique : wanted.modelId;

    [Exposed] public Transform? modelRoot { get; set; }

    [Exposed] public SkeletonView? skeletonView { get; private set; }

    [Exposed] public CommonShaderView? shaderView { get; private set; }

    [Exposed] public TaskQueuedScheduler? modelLoader { get; set; }

    [Exposed] public FacialView? facialView { get; set; }

    [Exposed] public LookAtView? lookAtView { get; set; }

    [Exposed] public SimpleModelLoader? simpleModel { get; set; }

    [Exposed] public AvatarModelLoader? avatarModel { get; set; }

    /// <summary>The loader for equipment; null for models that never show any, such as most actors of cutscenes.</summary>
    [Exposed] public EquipModelLoader? equipsModel { get; set; }

    // ---- Events ----------------------------------------------------------------------------------------------

    [Exposed] public Action? eventSkeletonLoaded { get; set; }

    [Exposed] public Action? eventSkeletonUnload { get; set; }

    /// <summary>Raised when the load of a requested model or of requested equipment begins, even if nothing has changed.</summary>
    [Exposed] public Action? eventStartTask { get; set; }

    /// <summary>Raised when the load of a requested model or of requested equipment has ended, even if it failed.</summary>
    [Exposed] public Action? eventFinishTask { get; set; }

    // ---- Model -----------------------------------------------------------------------------------------------

    [Exposed]
    public void Initialize(long entityId, Transform modelRoot, IModelOwner? entity)
    {
        (this.entityId, this.modelRoot, this.entity) = (entityId, modelRoot, entity);
        context = new ModelContext(modelRoot.GameObject) { Callbacks = callbacks };
        (modelLoader, skeletonView, shaderView) = (context.Queue, context.Bones, context.MaterialView);
        (simpleModel, avatarModel) = (new SimpleModelLoader(context), new AvatarModelLoader(context));
        avatarModel.UnionLoaded = () => entity?.CallLua("onUnionModelLoaded");
        lookAtView = GetComponentInParent<LookAtView>(includeInactive: true);
        context.SkeletonLoaded = () =>
        {
            avatarModel.BindLookAtView(lookAtView);
            eventSkeletonLoaded?.Invoke();
        };
        context.SkeletonUnload = () => eventSkeletonUnload?.Invoke();
    }

    /// <summary>Lets the model show equipment, such as weapons and wings.</summary>
    internal void AddEquips() => equipsModel = new EquipModelLoader(context);

    [Exposed]
    public void SetEntityId(long id)
    {
        entityId = id;
        if (shaderView) shaderView.InitShaderView(id, shaderView.needRegisterRenderer);
        if (facialView) facialView.Initialize(id);
    }

    public override void OnMessage(IMessage message)
    {
        if (message.body is not LuaTable body) return;
        message.handled = true;
        if (message.name == "MODEL_CHANGED") ChangeModel(body);
        else ChangeEquipsModel(body);
    }

    /// <summary>
    /// Shows the model that a table describes, or removes the current one if the table sets "hideModel". Returns false when the table does neither.
    /// </summary>
    [Exposed]
    public virtual bool ChangeModel(LuaTable proxy)
    {
        var model = ModelDescription.Read(proxy);
        if (model.hideModel)
        {
            ChangeEmptyModel(proxy);
            return true;
        }

        if (!model.IsSomething || !modelLoader) return false;
        using var change = callbacks.Begin();
        if (!model.IsSameModelAs(wanted)) DestroyAllModel();
        else if (!model.isAvatar && !model.isItem) equipsModel?.DestroyAllModel();
        if (model.isAvatar) Change(model, avatarModel!.OnModelChanged, avatarModel!.SetLoadingState);
        else Change(model, simpleModel!.OnModelChanged, simpleModel!.SetLoadingState);
        if (model.weaponsInfo is not null) ChangeEquipsModel(model.weaponsInfo);
        // Modular characters always get the scale of their table. Other models keep their own when the table has none.
        if (entity?.positionAgent.OrNull() is { } agent) agent.LocalScale = new Vector3(model.isAvatar ? model.modelScale : proxy.Get("modelScale", agent.LocalScale.X));
        return true;
    }

    /// <summary>Removes the model. If the table describes a model, <see cref="eventSkeletonLoaded"/> is raised although nothing is loaded.</summary>
    [Exposed]
    public void ChangeEmptyModel(LuaTable proxy)
    {
        bool isSomething = ModelDescription.Read(proxy).IsSomething;
        using var change = callbacks.Begin();
        DestroyAllModel();
        if (!isSomething) return;
        callbacks.Raise(() =>
        {
            // A callback of this change may have requested a model meanwhile, which raises its own event.
            if (wanted is null) eventSkeletonLoaded?.Invoke();
        });
    }

    /// <summary>Replaces the model, whose parts are loaded in the background.</summary>
    /// <param name="load">Queues all parts of the model.</param>
    /// <param name="hide">Hides the model (true), or shows it again when it is complete (false).</param>
    private void Change(ModelDescription model, Action<ModelDescription> load, Action<bool> hide)
    {
        if (wanted is null)
        {
            hide(true);
            equipsModel?.SetLoadingState(true);
        }

        wanted = model;
        BeginChange();
        load(model);
        modelLoader!.PushAction(() =>
        {
            // After another change, the parts of that one are still being loaded.
            if (!ReferenceEquals(wanted, model)) return;
            hide(false);
            equipsModel?.SetLoadingState(false);
        });
        EndChange();
    }

    private void BeginChange() => modelLoader!.PushAction(() => eventStartTask?.Invoke());

    private void EndChange()
    {
        int change = ++lastChange;
        modelLoader!.PushAction(() =>
        {
            lastFinished = change;
            eventFinishTask?.Invoke();
        });
    }

    [Exposed]
    public virtual void ChangeEquipsModel(LuaTable? equipsInfo)
    {
        if (equipsModel is null) return;
        using var change = callbacks.Begin();
        BeginChange();
        equipsModel.InitEquipsModel(isAvatarModel || equipsInfo?.Get("needEquipModel", false) == true ? equipsInfo : null, entity);
        EndChange();
    }

    /// <summary>Whether the last requested change is incomplete. Unlike <see cref="IsAllTaskFinished"/>, ignores effects in the load queue.</summary>
    internal bool IsChanging => lastFinished != lastChange;

    /// <summary>Whether the load queue is empty and none of its tasks is in progress.</summary>
    [Exposed] public bool IsAllTaskFinished() => modelLoader.OrNull()?.IsAllTaskFinished() ?? true;

    [Exposed]
    public virtual void DestroyAllModel()
    {
        using var change = callbacks.Begin();
        (wanted, lastFinished) = (null, lastChange);
        // Equipment is attached to bones of the other models, and would be destroyed with them.
        equipsModel?.DestroyAllModel();
        equipsModel?.SetLoadingState(false);
        simpleModel?.DestroyAllModel();
        avatarModel?.DestroyAllModel();
        if (modelLoader) callbacks.Raise(modelLoader.TakeAllTasks());
        entity?.ForgetBody();
    }

    [Exposed] public virtual void DestroyModelView() => DestroyAllModel();

    [Exposed] public SimpleModelLoader? GetSimpleModelLoader() => simpleModel;

    [Exposed] public AvatarModelLoader? GetAvatarModelLoader() => avatarModel;

    /// <summary>Returns the objects of a modular character's parts. Those that aren't loaded are null.</summary>
    /// <param name="type">0 all, 1 head, 2 body, 3 arm, 4 leg, 5 foot: not the order of <see cref="AddOtherMat"/>. Other values return null.</param>
    [Exposed]
    public List<GameObject?>? GetPartObjs(int type)
    {
        if (avatarModel is null || type < 0 || type > partKeys.Length) return null;
        return [.. (type == 0 ? partKeys : [partKeys[type - 1]]).Select(avatarModel.GetModelObj)];
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        using var change = callbacks.Begin();
        DestroyAllModel();
        simpleModel?.OnDestroy();
        avatarModel?.OnDestroy();
    }

    // ---- Visibility and materials ----------------------------------------------------------------------------

    [Exposed]
    public virtual void SetModelVisible(bool visible)
    {
        SetSimpleModelVisible(visible);
        SetAvatarModelVisible(visible);
        SetEquipModelVisible(visible);
    }

    [Exposed] public virtual void SetSimpleModelVisible(bool visible) => simpleModel?.SetModelVisible(visible);

    [Exposed] public virtual void SetAvatarModelVisible(bool visible) => avatarModel?.SetModelVisible(visible);

    [Exposed] public virtual void SetEquipModelVisible(bool visible) => equipsModel?.SetModelVisible(visible);

    [Exposed]
    public virtual void ReceiveShadow(bool enable)
    {
        var renderers = new List<Renderer>();
        GameObject.GetComponentsInChildren(renderers, includeInactive: true);
        foreach (var renderer in renderers) renderer.ReceivesShadows = enable;
    }

    [Exposed] public virtual void EnableXRay(bool enable) => shaderView.OrNull()?.PlayXRay(enable);

    /// <summary>Adds a material, such as an outline, to the model or to parts of a modular character.</summary>
    /// <param name="matResPath">The asset path without ".mat".</param>
    /// <param name="avatarModelPartType">0 all, 1 body, 2 head, 3 arm, 4 leg, 5 foot (not the order of <see cref="GetPartObjs"/>).</param>
    [Exposed]
    public virtual void AddOtherMat(string matResPath, int avatarModelPartType)
    {
        // While no model is requested, the next one may be of either kind.
        if (wanted is not { isAvatar: true }) simpleModel?.AddOtherMat(matResPath);
        if (wanted is { isAvatar: false }) return;
        foreach (int part in PartsOf(avatarModelPartType)) avatarModel?.AddOtherMat(matResPath, part);
    }

    [Exposed]
    public virtual void RemoveOtherMat(string matResPath, int avatarModelPartType)
    {
        // The character may have had the other kind of model when the material was added.
        simpleModel?.RemoveOtherMat(matResPath);
        foreach (int part in PartsOf(avatarModelPartType)) avatarModel?.RemoveOtherMat(matResPath, part);
    }

    private static int[] PartsOf(int avatarModelPartType) => avatarModelPartType == 0 ? [1, 2, 3, 4, 5] : [avatarModelPartType];

    [Exposed]
    public virtual void RegisterXiFengCiLeiMesh(Xifengci_Lei lei, bool isAvatarModel)
    {
        if (isAvatarModel) avatarModel?.RegisterXiFengCiLeiMesh(lei);
        else simpleModel?.RegisterXiFengCiLeiMesh(lei);
    }

    [Exposed] public virtual void ShowMonsterDeadEffect() => simpleModel?.ShowMonsterDeadEffect();

    // ---- Accepted, and without effect ------------------------------------------------------------------------

    [Exposed]
    public virtual void EnableShadow(bool enable)
    {
    }

    [Exposed]
    public virtual void EnableKeyWord(string key, bool enable)
    {
    }

    [Exposed]
    public virtual void SetInt(string key, int value)
    {
    }

    [Exposed]
    public virtual void SetFloat(string key, float value)
    {
    }

    [Exposed]
    public virtual void SetVector(string key, params float[] values)
    {
    }

    [Exposed]
    public virtual void SetColor(string key, float r, float g, float b, float a)
    {
    }

    // ---- Face and eyes ---------------------------------------------------------------------------------------

    [Exposed]
    public virtual FacialView CreateFacialView()
    {
        if (facialView) return facialView;
        facialView = GameObject.AddComponent<FacialView>();
        facialView.Initialize(entityId);
        avatarModel?.BindFacialView(facialView);
        return facialView;
    }

    [Exposed] public virtual FacialView? GetFacialView() => facialView;

    [Exposed] public virtual LookAtView? GetLookAtView() => lookAtView;

    [Exposed] public LookAtView? CreateLookAtView() => lookAtView;

    [Exposed] public virtual void BindFacialTouch(FacialTouch facialTouch) => avatarModel?.BindFacialTouch(facialTouch);

    [Exposed] public virtual void SetEyeballRandomMoveActive(bool active) => avatarModel?.SetEyeballRandomMove(active);

    [Exposed] public virtual void ShowUnionIdentification() => avatarModel?.ShowUnionIdentification();

    [Exposed] public virtual void DestryUnionModel() => avatarModel?.DestryUnionModel();

    // ---- Equipment -------------------------------------------------------------------------------------------

    [Exposed] public virtual void ChangeEquipState(int equipId, bool state) => equipsModel?.ChangeEquipState(equipId, state);

    [Exposed] public virtual void SkillChangeEquipInfo(int equipId, bool state) => equipsModel?.SkillChangeEquipInfo(equipId, state);

    [Exposed]
    public virtual void SkillChangeEquipSpecialMountPoint(int equipId, bool state) => equipsModel?.SkillChangeEquipSpecialMountPoint(equipId, state);

    [Exposed] public virtual void SetEquipVisible(int equipId, bool state) => equipsModel?.SetEquipVisible(equipId, state);

    [Exposed] public GameObject? GetEquipWeaponObj(int equipId) => equipsModel?.GetEquipWeaponObj(equipId);

    [Exposed]
    public Transform? GetWeaponBoneByEquipId(int equipId, string weaponBoneName) => equipsModel?.GetEquipBoneTransformByWeaponId(equipId, weaponBoneName);

    [Exposed] public bool JudgeHaveWeaponAnimator() => equipsModel?.JudgeHaveWeaponAnimator() ?? false;

    [Exposed]
    public void PlayWeaponSkillAnim(string animName, float transition, float speed, int equipId) =>
        equipsModel?.PlayWeaponSkillAnim(animName, equipId, transition, speed);

    [Exposed] public void BreakWeaponSkillAnim() => equipsModel?.BreakWeaponSkillAnim();

    [Exposed] public void StopWeaponSkillAnim() => equipsModel?.StopWeaponSkillAnim();

    [Exposed] public void SetWeaponAnimTrigger(string paramName, int equipId) => equipsModel?.SetWeaponAnimTrigger(paramName, equipId);

    [Exposed] public void SetWeaponAnimFloat(string paramName, float value, int equipId) => equipsModel?.SetWeaponAnimFloat(paramName, value, equipId);

    [Exposed] public void SetWeaponAnimInt(string paramName, int value, int equipId) => equipsModel?.SetWeaponAnimInt(paramName, value, equipId);

    [Exposed] public void SetWeaponAnimBool(string paramName, bool value, int equipId) => equipsModel?.SetWeaponAnimBool(paramName, value, equipId);

    // ---- Mounts ----------------------------------------------------------------------------------------------

    /// <summary>Seats the character on a mount; null dismounts.</summary>
    /// <param name="mountProxy">
    /// A table with the mount's entity ("eModel"), the name of the seat bone in both skeletons ("hangHp"), and the mount's parent after the ride
    /// ("entityRoot").
    /// </param>
    [Exposed]
    public virtual void HangMount(LuaTable? mountProxy)
    {
        if (mountProxy is null)
        {
            Dismount();
            return;
        }

        var mount = mountProxy.Get<IModelOwner>("eModel");
        string hang = mountProxy.Get("hangHp", "");
        if (mount is null || hang.Length == 0)
        {
            GameLog.LogError("模型实体 eModel，或挂点 hangHp 不存在！！！");
            return;
        }

        if (mount.GetBone(hang) is not { } seat || skeletonView.OrNull()?.GetBone(hang) is not { } rider) return;
        Dismount();
        (ridden, mountParent) = (mount.modelView, mountProxy.Get<Transform>("entityRoot"));
        if (ridden) ridden.eventSkeletonUnload += OnMountUnload;
        mount.Transform.SetParent(modelRoot);
        mount.Transform.ChangeLayersRecursively(GameObject.Layer);
        mount.Transform.ResetValue();
        mount.positionAgent.ResetValue();
        Seat(rider, seat);
    }

    [Exposed]
    public virtual void UnHangMount(LuaTable? mountProxy)
    {
        if (mountProxy is not null) mountParent = mountProxy.Get<Transform>("entityRoot");
        Dismount();
    }

    /// <summary>Moves the rider to the bone of the mount for standing or for running.</summary>
    /// <param name="changekey">0 while the mount stands, 1 while it runs.</param>
    [Exposed]
    public virtual void ChangeMountHang(IModelOwner mount, int changekey)
    {
        if (!skeletonView.OrNull()?.skeletonRoot || !modelRoot) return;
        string idle = mount.GetField("hangHp", ""), run = mount.GetField("runHangHp", "");
        if (idle.Length == 0 || run.Length == 0)
        {
            GameLog.LogError($"坐骑挂点不存在.... mountId:{mount.GetField("mountId", 0)},modelId:{mount.GetField("modelId", 0)},idlehang:{idle},runhang:{run}");
            return;
        }

        if (entity is not null && !MountSeating.IsRiding(entity)) return;
        if (mount.GetBone(changekey == 1 ? run : idle) is { } seat && skeletonView!.GetBone(idle) is { } rider) Seat(rider, seat);
    }

    /// <summary>Seats a character on a mount in the interface. Does nothing without a mount.</summary>
    /// <param name="pEntity">The rider.</param>
    /// <param name="scale">The scale of the mount.</param>
    public void HangMountOnUI(IModelOwner pEntity, IModelOwner? mountEntity, float scale)
    {
        if (mountEntity?.GetBone("HP_mount_run_sit") is not { } seat || pEntity.GetBone("HP_mount_sit") is not { } rider || pEntity.modelView.OrNull() is not { } view) return;
        mountEntity.Transform.SetParent(view.Transform);
        mountEntity.Transform.ChangeLayersRecursively(view.GameObject.Layer);
        mountEntity.Transform.ResetValue();
        mountEntity.positionAgent.ResetValue();
        mountEntity.positionAgent!.LocalScale = new Vector3(scale);
        MountSeating.Seat(pEntity.skeletonView!.skeletonRoot!, rider, seat);
    }

    private void Seat(Transform rider, Transform seat)
    {
        MountSeating.Seat(skeletonView!.skeletonRoot!, rider, seat);
        equipsModel?.ReattachAll();
    }

    /// <summary>Dismounts before the mount's model is removed: the rider is attached to its bones, and would be destroyed with them.</summary>
    private void OnMountUnload() => Dismount();

    private void Dismount()
    {
        if (skeletonView.OrNull()?.skeletonRoot.OrNull() is { } skeleton && modelRoot)
        {
            ModelContext.AttachTo(skeleton, modelRoot);
            equipsModel?.ReattachAll();
        }

        if (!ridden) return;
        ridden.eventSkeletonUnload -= OnMountUnload;
        // Another player may ride it by now.
        if (ridden.Transform.IsChildOf(Transform)) ridden.entity!.Transform.SetParent(mountParent);
        ridden = null;
    }
}
