using Engine.Animation;
using KX.Core;
using KX.Game;
using KX.Utility;
using Scripting;

namespace KX.Entites;

/// <summary>A character, creature or object that is shown in the world or in a panel. Its state and behaviour are in its Lua table.</summary>
/// <remarks>Its view components do the work. Members that need a missing one do nothing, and return null or a default value.</remarks>
[Exposed]
public partial class DisplayEntity : View, IModelOwner
{
    [Exposed] public const string CHARACTER_CREATE_SKILL_UPDATE = "CHARACTER_CREATE_SKILL_UPDATE";

    private bool init;
    private bool isUIModel;

    /// <summary>The entity's id on the server.</summary>
    [Exposed] public long id { get; protected set; }

    [Exposed] public virtual bool isMainPlayer => false;

    /// <summary>The entity's Lua table; null when destroyed, and for displayed models to which scripts have assigned none.</summary>
    [Exposed] public LuaTable? proxy { get; set; }

    [Exposed] public bool isShowCameraEffect { get; set; } = true;

    // ---- Events ----------------------------------------------------------------------------------------------

    [Exposed] public Action? onModelLoaded { get; set; }

    [Exposed] public Action? onSkeletonLoaded { get; set; }

    /// <summary>Raised when a footstep plays its sound; with the name of the foot.</summary>
    [Exposed] public Action<string>? onPlaySteps { get; set; }

    // ---- Transforms and components ---------------------------------------------------------------------------

    /// <summary>The transform with the entity's position and rotation.</summary>
    [Exposed] public Transform? positionAgent { get; set; }

    /// <summary>
    /// A transform that the <see cref="effectView"/> keeps at the entity's position, without its rotation. For creatures that are part of the scene,
    /// it is their own transform.
    /// </summary>
    [Exposed] public Transform? positionRoot { get; set; }

    [Exposed] public Transform? model => positionAgent;

    [Exposed] public ModelView? modelView { get; private set; }

    [Exposed] public SkeletonView? skeletonView { get; set; }

    [Exposed] public AnimatorView? animatorView { get; set; }

    [Exposed] public AnimatorEventView? animatorEventView { get; set; }

    [Exposed] public Animator? animator { get; set; }

    [Exposed] public LRPaintRangeView? lRPaintRangeView { get; set; }

    [Exposed] public EquipModelLoader? equipModelLoader => modelView.OrNull()?.equipsModel;

    public CommonShaderView? shaderView { get; protected set; }

    public EffectView? effectView { get; private set; }

    public virtual AudioView? audioView { get; set; }

    public Animator? wingAnim { get; set; }

    // ---- Creation and destruction ----------------------------------------------------------------------------

    /// <summary>Initializes the object as a model for display, which isn't an entity of the world. Scripts set its appearance.</summary>
    /// <param name="isUI">Whether to play animations with the animator of its skeleton. Otherwise scripts set an animator component.</param>
    [Exposed]
    public void Init(bool isUI)
    {
        if (init) return;
        (init, isUIModel) = (true, isUI);
        InitPositionAgent();
        CreateModelView(0, null);
        CreateAudioView();
        skeletonView = modelView!.skeletonView;
        modelView.CreateFacialView();
        modelView.SetEyeballRandomMoveActive(true);
        modelView.eventFinishTask += OnModelChangeLoaded;
        modelView.eventSkeletonLoaded += OnDisplaySkeletonLoaded;
        CreateEffectView();
    }

    [Exposed]
    public virtual void OnDestroyEntity()
    {
        bite?.Stop();
        ReleaseProxy();
        DestroyModelView();
        DestroyEffectView();
        Destroy(GameObject);
    }

    [Exposed] public virtual void DestroyModelView() => modelView.OrNull()?.DestroyAllModel();

    protected virtual void InitPositionAgent()
    {
        positionAgent = Transform.GetChild(0);
        positionRoot = new GameObject("positionRoot").Transform;
        positionRoot.SetParent(Transform, keepWorldPlacement: false);
    }

    /// <summary>Creates the <see cref="ModelView"/>, which shows the entity's model and equipment.</summary>
    /// <param name="id">The id of the entity; 0 for a model that is only displayed.</param>
    /// <param name="entity">The entity of the world to which the model belongs; null for a model that is only displayed.</param>
    protected void CreateModelView(long id, IModelOwner? entity)
    {
        modelView = ModelRoots.Create(positionAgent!, GameObject.Layer);
        modelView.Initialize(id, modelView.Transform, entity);
        modelView.AddEquips();
    }

    protected void CreateShaderView()
    {
        shaderView = modelView.OrNull()?.shaderView;
        if (proxy is not null) shaderView.OrNull()?.InitShaderView(id, needRegister: !GetField("isNpc", false));
    }

    protected virtual void OnModelChangeLoaded()
    {
        modelView.OrNull()?.ReceiveShadow(false);
        onModelLoaded?.Invoke();
    }

    public virtual void InitWingBone(Transform wingBone)
    {
    }

    public void ForgetBody() => (animatorView, animator) = (null, null);

    private void OnDisplaySkeletonLoaded()
    {
        if (modelView.OrNull()?.skeletonView.OrNull()?.skeletonRoot.OrNull() is not { } skeleton) return;
        CreateShaderView();
        if (isUIModel && skeleton.GetComponentInChildren<Animator>() is { } found)
        {
            animator = found;
            found.GameObject.Layer = GameObject.Layer;
            TakeAnimator<AnimatorView>(found);
        }

        onSkeletonLoaded?.Invoke();
    }

    /// <summary>Plays the entity's animations on an animator, and forwards its events to the entity. Returns the view that controls it.</summary>
    protected T TakeAnimator<T>(Animator animator) where T : AnimatorView
    {
        var view = animator.GameObject.GetOrAddComponent<T>();
        view.InitAnimatorView(id);
        animatorView = view;
        animatorEventView = animator.GameObject.GetOrAddComponent<AnimatorEventView>();
        animatorEventView.entity = this;
        return view;
    }

    // ---- Its Lua table ---------------------------------------------------------------------------------------

    public T GetField<T>(string key, T missing) => proxy is null ? missing : proxy.Get(key, missing);

    [Exposed] public void CallLua(string funcName) => CallLua(funcName, []);

    /// <summary>Calls a function of the entity's Lua table, with the table as its first argument. A missing function is ignored.</summary>
    public void CallLua(string function, params ReadOnlySpan<LuaValue> arguments)
    {
        if (!HasProxy()) return;
        using var sample = new ProfilerEx.Scope("CallLua", function);
        proxy!.Call(function, arguments);
    }

    /// <inheritdoc cref="CallLua(string, ReadOnlySpan{LuaValue})"/>
    /// <returns>Its first result, or the default.</returns>
    public T? CallLua<T>(string function, params ReadOnlySpan<LuaValue> arguments)
    {
        if (!HasProxy()) return default;
        using var sample = new ProfilerEx.Scope("CallLua", function);
        return proxy!.Call<T>(function, arguments);
    }

    /// <summary>Releases the entity's Lua table. Its functions aren't called from then on.</summary>
    private protected void ReleaseProxy()
    {
        proxy?.Dispose();
        proxy = null;
    }

    private bool HasProxy()
    {
        if (proxy is not null) return true;
        GameLog.Log($"Error when call func CallLua, proxy is null! obj:{GameObject.Name}");
        return false;
    }

    // ---- Empty: a patch can give them a body -----------------------------------------------------------------

    [Exposed]
    public void SpareFuncA()
    {
    }

    [Exposed]
    public void SpareFuncB(string ps, int pi)
    {
    }

    [Exposed]
    public void SpareFuncC(LuaTable luaTable)
    {
    }
}
