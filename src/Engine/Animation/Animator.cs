namespace Engine.Animation;

/// <summary>Animates the figure below its object with a state machine (the controller), driven by parameters.</summary>
/// <remarks>When it is enabled or gets another controller, it applies its pose immediately instead of in the next frame.</remarks>
[Exposed]
public sealed class Animator : PosePlayer
{
    private readonly VisibilityCheck view = new();

    /// <summary>State changes whose <see cref="StateBehaviour"/> callbacks are still to be called on the main thread.</summary>
    private readonly Queue<(StateBehaviour Behaviour, StateInfo State, bool Entered)> changes = new();
    private AnimatorController? controller;
    private StateMachine? plan;
    private LayerPlayer[] layers = [];
    private Vector3 rootMotion;

    [Exposed, Stored]
    public AnimatorController? Controller
    {
        get => controller;
        set
        {
            if (ReferenceEquals(controller, value)) return;
            controller = value;
            plan = null;
            Rig?.ResetToRest();
            Rig = null;
            layers = [];
            if (IsActiveAndEnabled) Begin();
        }
    }

    /// <summary>Whether the pose is updated even while no camera sees the figure. Time and animation events always continue.</summary>
    [Exposed, Stored] public bool MovesUnseen { get; set; }

    /// <summary>Whether root motion raises <see cref="Travelled"/>.</summary>
    [Exposed, Stored] public bool TellsTravel { get; set; }

    /// <summary>
    /// Raised in each frame with root motion in the first layer, if <see cref="TellsTravel"/> is set. The argument is the movement in world space:
    /// the handler has to move the object.
    /// </summary>
    public event Action<Vector3>? Travelled;

    /// <summary>Whether a controller is assigned and bound to the animated object.</summary>
    [Exposed] public bool IsInitialized => Rig is not null;

    /// <summary>The parameter values by index; 1 for true.</summary>
    internal float[] Values { get; private set; } = [];

    /// <summary>The compiled controller. Created on first access: code may set parameters before the object is first active.</summary>
    private StateMachine? Plan
    {
        get
        {
            if (plan is not null || controller.OrNull() is not { } source) return plan;
            plan = source.Plan;
            ResetValues();
            return plan;
        }
    }

    // ---- Parameters ------------------------------------------------------------------------------------------

    public IReadOnlyList<AnimatorParameter> Parameters => Plan?.Parameters ?? [];

    /// <summary>Returns the hash of the name of a parameter or state. It is the same on all machines and in all versions.</summary>
    [Exposed]
    public static int HashOf(string name)
    {
        uint hash = 2166136261;
        foreach (char letter in name) hash = (hash ^ letter) * 16777619;
        return (int)hash;
    }

    public bool HasParameter(int hash) => Plan?.IndexOf(hash) >= 0;

    [Exposed] public float GetFloat(string name) => Get(HashOf(name));

    public float GetFloat(int hash) => Get(hash);

    [Exposed] public void SetFloat(string name, float value) => Set(HashOf(name), value, name);

    public void SetFloat(int hash, float value) => Set(hash, value);

    [Exposed] public int GetInt(string name) => (int)Get(HashOf(name));

    public int GetInt(int hash) => (int)Get(hash);

    [Exposed] public void SetInt(string name, int value) => Set(HashOf(name), value, name);

    public void SetInt(int hash, int value) => Set(hash, value);

    [Exposed] public bool GetBool(string name) => Get(HashOf(name)) != 0;

    public bool GetBool(int hash) => Get(hash) != 0;

    [Exposed] public void SetBool(string name, bool value) => Set(HashOf(name), value ? 1 : 0, name);

    public void SetBool(int hash, bool value) => Set(hash, value ? 1 : 0);

    /// <summary>Sets a trigger. The transition that it causes resets it.</summary>
    [Exposed] public void SetTrigger(string name) => Set(HashOf(name), 1, name);

    public void SetTrigger(int hash) => Set(hash, 1);

    [Exposed] public void ResetTrigger(string name) => Set(HashOf(name), 0, name);

    public void ResetTrigger(int hash) => Set(hash, 0);

    internal void SpendTrigger(int place)
    {
        if (place >= 0 && plan!.Parameters[place].Kind == ParameterKind.Trigger) Values[place] = 0;
    }

    private float Get(int hash) => Plan?.IndexOf(hash) is >= 0 and var place ? Values[place] : 0;

    /// <param name="name">The parameter's name, for the log; null if the caller only knows its hash.</param>
    private void Set(int hash, float value, string? name = null)
    {
        if (Plan is null) return;
        if (Plan.IndexOf(hash) is >= 0 and var place) Values[place] = value;
        else if (name is null) Plan.ReportMissing(hash);
        else MissingNames.Report("animation parameter", name, controller.OrNull()?.Name ?? GameObject.Name);
    }

    // ---- Layers and states -----------------------------------------------------------------------------------

    [Exposed] public int LayerCount => layers.Length;

    /// <summary>Returns the index of a layer by name; -1 if there is none, or before the animator is first enabled with its controller.</summary>
    [Exposed] public int GetLayerIndex(string name) => Array.FindIndex(layers, layer => layer.Name == name);

    [Exposed] public float GetLayerWeight(int layer) => (uint)layer < (uint)layers.Length ? layers[layer].Weight : 0;

    [Exposed]
    public void SetLayerWeight(int layer, float weight)
    {
        if (layer > 0 && layer < layers.Length) layers[layer].Weight = Math.Clamp(weight, 0, 1);
    }

    /// <summary>
    /// Switches to a state without a cross-fade. A missing state is logged and changes nothing. Does nothing before the animator is first enabled with
    /// its controller.
    /// </summary>
    /// <param name="layer">-1 for the first layer that has such a state.</param>
    /// <param name="share">The start position within the animation, 0 to 1.</param>
    [Exposed]
    public void Play(string state, int layer = -1, float share = 0)
    {
        int hash = HashOf(state);
        bool isFound = layers.Length == 0;
        for (int i = 0; i < layers.Length && !isFound; i++) isFound = (layer < 0 || layer == i) && layers[i].Play(hash, share);
        if (!isFound) MissingNames.Report("animation state", state, controller.OrNull()?.Name ?? GameObject.Name);
        RaiseStateChanges();
    }

    /// <summary>Returns the current state of a layer; during a transition, the target state.</summary>
    public StateInfo GetState(int layer = 0) => (uint)layer < (uint)layers.Length ? layers[layer].State : default;

    // ---- Update ----------------------------------------------------------------------------------------------

    protected internal override void OnEnable()
    {
        base.OnEnable();
        if (Rig is null || !KeepsState) Begin();
        else PoseNow();
    }

    protected internal override void OnDisable()
    {
        base.OnDisable();
        if (!KeepsState && plan is not null) ResetValues();
    }

    private protected override bool OwnsBones => true;

    private protected override bool Advance(float seconds, List<ClipEvent> events)
    {
        rootMotion = Vector3.Zero;
        for (int i = 0; i < layers.Length; i++)
        {
            var motion = layers[i].Advance(seconds, events);
            if (i == 0) rootMotion = motion;
        }

        return MovesUnseen || view.IsInView(this);
    }

    private protected override void ComputePose(AnimatedRig rig)
    {
        foreach (var layer in layers) layer.AddTo(rig);
    }

    internal override void RaiseEvents()
    {
        RaiseStateChanges();
        base.RaiseEvents();
        if (TellsTravel && rootMotion != Vector3.Zero) Travelled?.Invoke(Transform.TransformVector(rootMotion));
    }

    /// <summary>Starts all layers in their first state and applies the pose. Binds the controller to the figure if necessary.</summary>
    private void Begin()
    {
        if (Plan is null)
        {
            rootMotion = Vector3.Zero;
            return;
        }

        if (Rig is null)
        {
            var rig = Rig = new AnimatedRig(Transform, Plan.Channels);
            layers = [.. Plan.Layers.Select((layer, number) => new LayerPlayer(this, layer, number, rig))];
        }

        foreach (var layer in layers) layer.Restart();
        PoseNow();
        RaiseStateChanges();
    }

    /// <summary>Queues the enter or exit callback of a state, which is called later on the main thread.</summary>
    internal void QueueCallback(StateBehaviour behaviour, in StateInfo state, bool entered) => changes.Enqueue((behaviour, state, entered));

    private void RaiseStateChanges()
    {
        while (changes.TryDequeue(out var change))
        {
            try
            {
                if (change.Entered) change.Behaviour.OnEnter(this, change.State);
                else change.Behaviour.OnExit(this, change.State);
            }
            catch (Exception exception)
            {
                Log.Exception(exception, this);
            }
        }
    }

    private void ResetValues() => Values = [.. plan!.Parameters.Select(static parameter => parameter.Value)];
}
