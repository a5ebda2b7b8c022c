namespace Engine.Animation;

/// <summary>An animation state machine: the animations of a figure, and the conditions for transitions between them.</summary>
[Exposed]
public sealed class AnimatorController : DataAsset
{
    private StateMachine? plan;

    public List<AnimatorParameter> Parameters = [];

    /// <summary>The layers, each of which is applied over the previous ones.</summary>
    public List<AnimatorLayer> Layers = [];

    /// <summary>The compiled form that animators use. Created on first use: later changes of states and transitions have no effect.</summary>
    internal StateMachine Plan => plan ??= new StateMachine(this);
}

/// <summary>The type of an animator parameter. The values are stored.</summary>
public enum ParameterKind
{
    Float = 0,
    Int = 1,
    Bool = 2,

    /// <summary>A bool that is reset by the transition that it causes.</summary>
    Trigger = 3,
}

/// <summary>A parameter through which code controls the state machine.</summary>
[Record]
public sealed class AnimatorParameter
{
    public string Name = "";
    public ParameterKind Kind;

    /// <summary>The initial value; 1 for true.</summary>
    public float Value;

    /// <summary>The hash by which code can address the parameter. Depends only on the name.</summary>
    public int Hash => Animator.HashOf(Name);
}

/// <summary>A set of states, one of which is current at a time, for a whole figure or a part of it.</summary>
[Record]
public sealed class AnimatorLayer
{
    public string Name = "";

    /// <summary>The initial weight, 0 to 1. The first layer always has weight 1.</summary>
    public float Weight = 1;

    /// <summary>
    /// Whether the layer is additive: it adds to the pose of the layers below instead of replacing it, like a head that looks aside while the body
    /// walks.
    /// </summary>
    public bool Adds;

    /// <summary>The mask: names of the parts that the layer animates, including their children. Empty for the whole figure.</summary>
    public List<string> Parts = [];

    /// <summary>The states. The first one is the initial state.</summary>
    public List<AnimatorState> States = [];

    /// <summary>Transitions that are possible from every state except their target.</summary>
    public List<AnimatorTransition> Always = [];
}

/// <summary>
/// An animation state: a single clip, or a blend tree with one or two parameters. Without clips, it keeps the pose of the layers below.
/// </summary>
[Record]
public sealed class AnimatorState
{
    public string Name = "";
    public AnimationClip? Clip;

    /// <summary>The clips of the blend tree, with their positions in it. They are synchronized, whatever their lengths.</summary>
    public List<BlendClip> Blend = [];

    /// <summary>The names of the one or two parameters that control the blend tree.</summary>
    public List<string> By = [];

    public float Speed = 1;

    /// <summary>The name of a parameter that is multiplied with the speed; empty for none.</summary>
    public string SpeedBy = "";

    public List<AnimatorTransition> Next = [];
    public List<StateBehaviour> Behaviours = [];
}

/// <summary>A clip in a blend tree.</summary>
[Record]
public sealed class BlendClip
{
    public AnimationClip? Clip;

    /// <summary>The parameter values at which only this clip plays.</summary>
    public Vector2 At;
}

/// <summary>A transition from one state to another. With neither conditions nor an exit time, it never happens.</summary>
[Record]
public sealed class AnimatorTransition
{
    public string To = "";

    /// <summary>The conditions, which must all be met: "moving", "!moving", "speed > 2", "speed &lt; 2" or "kind = 3".</summary>
    public List<string> When = [];

    /// <summary>The exit time: how many times the current state must have played before, fractions included. Null for any time.</summary>
    public float? After;

    /// <summary>The duration of the cross-fade in seconds.</summary>
    public float Over = 0.2f;
}
