using Engine.Animation;
using KX.Const;
using KX.Core;
using KX.Game;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace KX.Entites;

/// <summary>Something of the world that the server knows.</summary>
[Exposed]
public class Entity : DisplayEntity, IWalker
{
    /// <summary>Functions of the scripts by which it is spoken to, as if the server were asked.</summary>
    public LuaTable? server { get; private set; }

    /// <summary>The first animator of its body.</summary>
    public Animator? ani { get; private set; }

    /// <summary>Where the head is; the entity's own place as long as it has no body.</summary>
    [Exposed] public virtual Transform? headNode => positionAgent;

    /// <summary>Most can't jump.</summary>
    [Exposed] public virtual bool IsJumping() => false;

    // ---- Beginning and end -----------------------------------------------------------------------------------

    /// <summary>Begins a life by what its Lua table says. Layers above add their own to it.</summary>
    public virtual void OnCreateEntity(LuaTable proxy)
    {
        this.proxy = proxy;
        InitPositionAgent();
        Register(proxy);
        if (!GetField("isMainPlayer", false)) GameObject.Name = $"{id}";
    }

    /// <summary>What is already there becomes somebody else.</summary>
    [Exposed]
    public virtual void OnInheritEntity(LuaTable proxy)
    {
        this.proxy = proxy;
        Register(proxy);
        CallLua("onModelLoaded", this);
        GameObject.Name = $"{id}";
        modelView.OrNull()?.SetEntityId(id);
    }

    [Exposed]
    public override void OnDestroyEntity()
    {
        DestroyTriggerView();
        base.OnDestroyEntity();
    }

    private void Register(LuaTable proxy)
    {
        id = proxy.Get("id", 0L);
        server = proxy.Get<LuaTable>("server");
        CallLua("registerActor", this);
    }

    // ---- Its figure ------------------------------------------------------------------------------------------

    public virtual void CreateModelView()
    {
        CreateModelView(id, this);
        skeletonView = modelView!.skeletonView;
        CreateShaderView();
        modelView.eventFinishTask += OnModelChangeLoaded;
        modelView.eventSkeletonLoaded += OnSkeletonLoaded;
    }

    /// <summary>The body is there: it can move, and the scripts hear of it.</summary>
    protected virtual void OnSkeletonLoaded()
    {
        if (skeletonView.OrNull()?.skeletonRoot.OrNull() is not { } skeleton) return;
        ani = animator = skeleton.GetComponentInChildren<Animator>();
        // Who only changes his clothes goes on with what he does.
        if (ani && animatorView.OrNull()?.IsUpToDate(ani) != true)
        {
            ani.Speed = 1;
            CreateAnimatorView(ani, modelView!.isAvatarModel);
        }

        CallLua("onModelLoaded");
    }

    protected virtual void CreateAnimatorView(Animator animator, bool isAvatar) => TakeAnimator<AnimatorView>(animator);

    protected override void OnModelChangeLoaded()
    {
        base.OnModelChangeLoaded();
        if (modelView.OrNull()?.IsChanging == false) CallLua("onModelChangeLoaded");
    }

    // ---- Its place -------------------------------------------------------------------------------------------

    /// <param name="w">The yaw in degrees.</param>
    public virtual void SetAgentPosition(float x, float y, float z, float w) =>
        positionAgent.OrNull()?.SetPositionAndRotation(new Vector3(x, y, z), Turn(w));

    /// <summary>Puts it where its table says, and gives that place.</summary>
    protected Vector4 StandWhereTold()
    {
        var place = GetField("position", Vector4.Zero);
        SetAgentPosition(place.X, place.Y, place.Z, place.W);
        return place;
    }

    /// <summary>Turns to a place, and stays upright.</summary>
    [Exposed]
    public virtual void SetAgentLookAt(float x, float y, float z, float w)
    {
        if (!positionAgent) return;
        positionAgent.LookAt(new Vector3(x, positionAgent.Position.Y, z));
        SetServerPosAngle(positionAgent.EulerAngles.Y);
    }

    public virtual void SetServerPosAngle(float angle)
    {
    }

    protected static Quaternion Turn(float yaw) => Mathx.AngleAxis(yaw, Vector3.UnitY);

    // ---- Others notice it ------------------------------------------------------------------------------------

    /// <summary>Gives it a space that others can enter. What the type means is up to the scripts.</summary>
    [Exposed] public virtual TriggerView? CreateTriggerView(int triggerType) => CreateTriggerObj(positionAgent, triggerType);

    public virtual TriggerView? CreateTriggerObj(Transform? parent, int triggerType)
    {
        if (parent.OrNull()?.Find("Trigger") is { } known) return known.GetComponent<TriggerView>();
        var trigger = new GameObject("Trigger") { Layer = TriggerLayer };
        if (parent) trigger.Transform.SetParent(parent, keepWorldPlacement: false);
        var view = trigger.AddComponent<TriggerView>();
        view.Initialize(this, triggerType);
        return view;
    }

    public virtual void DestroyTriggerView()
    {
    }

    protected virtual int TriggerLayer => LayerDefine.LAYER_TRIGGER;

    // ---- The scripts -----------------------------------------------------------------------------------------

    /// <summary>Calls a function of its "server" table.</summary>
    [Exposed]
    public void CallServerFunc(string funcName, params object?[] objs)
    {
        if (server is null) return;
        if (server.Get<LuaFunction>(funcName) is { } function) function.Call([.. objs.Select(LuaValue.From)]);
        else GameLog.LogWarning($"Entity call unknown server func {funcName}");
    }

    /// <summary>A movement by name, until the scene changes.</summary>
    [Exposed]
    public AnimationClip? GetJumpMoveClip(string name)
    {
        var resources = Facade.GetManager<ResourcesManager>();
        return resources.DisposeOnChangeScene<AnimationClip>(resources.LoadAsset($"Adapter/Ani/JumpMove/{name}.anim"));
    }

    // ---- What stops it ---------------------------------------------------------------------------------------

    public int GetMoveColliderLayer() => LayerDefine.MoveColliderLayers;

    [Exposed] public int GetMoveSkillLayer() => LayerDefine.MoveSkillCheckLayers;

    public int GetMapHeightColliderLayer() => LayerDefine.MapHeightColliderLayers;

    [Exposed] public int GetNotMoveWall() => LayerDefine.NotMoveWallLayers;
}
