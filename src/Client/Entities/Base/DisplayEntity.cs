using Engine.Animation;
using KX.Core;
using KX.Game;
using KX.Utility;
using Scripting;

namespace KX.Entites;

/// <summary>Somebody or something that is shown in the world or in a window of the interface. Its Lua table is its memory and its rules.</summary>
/// <remarks>Its views do the work. What needs one that isn't there does nothing, and answers with nothing.</remarks>
[Exposed]
public partial class DisplayEntity : View, IModelOwner
{
    [Exposed] public const string CHARACTER_CREATE_SKILL_UPDATE = "CHARACTER_CREATE_SKILL_UPDATE";

    private bool init;
    private bool isUIModel;

    /// <summary>Its number with the server.</summary>
    [Exposed] public long id { get; protected set; }

    [Exposed] public virtual bool isMainPlayer => false;

    /// <summary>Its Lua table; null before its creation and after its end.</summary>
    [Exposed] public LuaTable? proxy { get; set; }

    [Exposed] public bool isShowCameraEffect { get; set; } = true;

    // ---- News ------------------------------------------------------------------------------------------------

    [Exposed] public Action? onModelLoaded { get; set; }

    [Exposed] public Action? onSkeletonLoaded { get; set; }

    /// <summary>Hears which foot made a sound.</summary>
    [Exposed] public Action<string>? onPlaySteps { get; set; }

    // ---- Its parts -------------------------------------------------------------------------------------------

    /// <summary>Carries the entity's place and the direction it faces.</summary>
    [Exposed] public Transform? positionAgent { get; set; }

    /// <summary>Follows its place, but not its turn.</summary>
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

    // ---- Beginning and end -----------------------------------------------------------------------------------

    /// <summary>Makes a figure of it that is only shown; the scripts say what it looks like.</summary>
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
        proxy?.Dispose();
        proxy = null;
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

    /// <param name="entity">Null for a figure that is only shown.</param>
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

    /// <summary>Plays its movements on an animator from now on, and hears what the clips call.</summary>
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

    /// <summary>Calls a function of the table, with the table first. One that isn't there is left out.</summary>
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
