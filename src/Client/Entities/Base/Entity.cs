using Engine.Animation;
using KX.Const;
using KX.Core;
using KX.Game;
using KX.Manager;
using KX.Utility;
using Scripting;

namespace KX.Entites;

/// <summary>An entity of the world, which scripts create with a Lua table.</summary>
[Exposed]
public class Entity : DisplayEntity, IWalker
{
    /// <summary>The field "server" of the entity's Lua table: script functions that take the place of calls to the server.</summary>
    public LuaTable? server { get; private set; }

    /// <summary>The first animator in the entity's skeleton; null until that is loaded.</summary>
    public Animator? ani { get; private set; }

    /// <summary>The transform of the entity's head; that of the entity itself while it has none.</summary>
    [Exposed] public virtual Transform? headNode => positionAgent;

    /// <summary>Whether the entity is in a jump. Most entities can't jump.</summary>
    [Exposed] public virtual bool IsJumping() => false;

    // ---- Creation and destruction ----------------------------------------------------------------------------

    /// <summary>Initializes the entity from its Lua table, and registers it with the scripts.</summary>
    public virtual void OnCreateEntity(LuaTable proxy)
    {
        this.proxy = proxy;
        InitPositionAgent();
        Register(proxy);
        if (!GetField("isMainPlayer", false)) GameObject.Name = $"{id}";
    }

    /// <summary>Takes over the id and the Lua table of another entity, but keeps its own object and model.</summary>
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

    // ---- Model -----------------------------------------------------------------------------------------------

    public virtual void CreateModelView()
    {
        CreateModelView(id, this);
        skeletonView = modelView!.skeletonView;
        CreateShaderView();
        modelView.eventFinishTask += OnModelChangeLoaded;
        modelView.eventSkeletonLoaded += OnSkeletonLoaded;
    }

    /// <summary>Makes the animator of the loaded skeleton play the entity's animations, and notifies the scripts.</summary>
    protected virtual void OnSkeletonLoaded()
    {
        if (skeletonView.OrNull()?.skeletonRoot.OrNull() is not { } skeleton) return;
        ani = animator = skeleton.GetComponentInChildren<Animator>();
        // After a mere change of clothes the animator is the same, and its animation continues.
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

    // ---- Position --------------------------------------------------------------------------------------------

    /// <summary>Moves the entity to a position, and rotates it.</summary>
    /// <param name="w">The yaw in degrees.</param>
    public virtual void SetAgentPosition(float x, float y, float z, float w) =>
        positionAgent.OrNull()?.SetPositionAndRotation(new Vector3(x, y, z), Turn(w));

    /// <summary>Moves and rotates the entity to the "position" in its Lua table: x, y, z and the yaw in degrees. Returns this value.</summary>
    protected Vector4 StandWhereTold()
    {
        var place = GetField("position", Vector4.Zero);
        SetAgentPosition(place.X, place.Y, place.Z, place.W);
        return place;
    }

    /// <summary>Turns the entity about the vertical axis, to face a position. <paramref name="y"/> and <paramref name="w"/> have no effect.</summary>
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

    // ---- Trigger ---------------------------------------------------------------------------------------------

    /// <summary>
    /// Returns the entity's trigger, which other entities can enter. Creates it without a shape if there is none. Some subclasses return null.
    /// </summary>
    /// <param name="triggerType">A number whose meaning the scripts define.</param>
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

    /// <summary>Calls a script function that takes the place of a call to the server. Does nothing without the table <see cref="server"/>.</summary>
    [Exposed]
    public void CallServerFunc(string funcName, params object?[] objs)
    {
        if (server is null) return;
        if (server.Get<LuaFunction>(funcName) is { } function) function.Call([.. objs.Select(LuaValue.From)]);
        else GameLog.LogWarning($"Entity call unknown server func {funcName}");
    }

    /// <summary>Loads an animation clip of a jump by its name; null if there is none. It is released when the scene changes.</summary>
    [Exposed]
    public AnimationClip? GetJumpMoveClip(string name)
    {
        var resources = Facade.GetManager<ResourcesManager>();
        return resources.DisposeOnChangeScene<AnimationClip>(resources.LoadAsset($"Adapter/Ani/JumpMove/{name}.anim"));
    }

    // ---- Collision layers ------------------------------------------------------------------------------------

    public int GetMoveColliderLayer() => LayerDefine.MoveColliderLayers;

    [Exposed] public int GetMoveSkillLayer() => LayerDefine.MoveSkillCheckLayers;

    public int GetMapHeightColliderLayer() => LayerDefine.MapHeightColliderLayers;

    [Exposed] public int GetNotMoveWall() => LayerDefine.NotMoveWallLayers;
}
