namespace Engine.Animation;

/// <summary>Which movements a figure has, and when it goes from one to the other.</summary>
[Exposed]
public sealed class AnimatorController : DataAsset
{
    private ControllerPlan? plan;

    public List<AnimatorParameter> Parameters = [];

    /// <summary>The first moves the whole figure; each further one lies over those before it.</summary>
    public List<AnimatorLayer> Layers = [];

    /// <summary>The controller in the form that animators work with. Made when the first of them asks: later changes don't count.</summary>
    internal ControllerPlan Plan => plan ??= new ControllerPlan(this);
}

/// <summary>What a parameter holds. The numbers are stored.</summary>
public enum ParameterKind
{
    Float = 0,
    Int = 1,
    Bool = 2,

    /// <summary>A bool that goes out again with the change that it brought about.</summary>
    Trigger = 3,
}

/// <summary>A value by which code steers the movements.</summary>
[Record]
public sealed class AnimatorParameter
{
    public string Name = "";
    public ParameterKind Kind;

    /// <summary>What it holds at the start; 1 for true.</summary>
    public float Value;

    /// <summary>The number by which code can call it, the same for the same name everywhere.</summary>
    public int Hash => Animator.HashOf(Name);
}

/// <summary>States of which one plays at a time, for all of a figure or a part of it.</summary>
[Record]
public sealed class AnimatorLayer
{
    public string Name = "";

    /// <summary>How much of it shows at the start, 0 to 1. The first layer always shows whole.</summary>
    public float Weight = 1;

    /// <summary>Adds its movement to what lies below, as far as it leaves the pose at rest, instead of covering it: a head that looks aside while the body walks.</summary>
    public bool Adds;

    /// <summary>The parts that it moves, with all below them; none for the whole figure.</summary>
    public List<string> Parts = [];

    /// <summary>The first is the one it starts in.</summary>
    public List<AnimatorState> States = [];

    /// <summary>Changes that can happen in every state.</summary>
    public List<AnimatorTransition> Always = [];
}

/// <summary>A movement: one clip, or several mixed by one or two parameters. Without any, the layer lets through what lies below it.</summary>
[Record]
public sealed class AnimatorState
{
    public string Name = "";
    public AnimationClip? Clip;

    /// <summary>Clips that are mixed, each with its place among them. They go in step, whatever their lengths.</summary>
    public List<BlendClip> Blend = [];

    /// <summary>The one or two parameters that say where among the clips the figure is.</summary>
    public List<string> By = [];

    public float Speed = 1;

    /// <summary>A parameter that the speed is multiplied with; none for a steady one.</summary>
    public string SpeedBy = "";

    public List<AnimatorTransition> Next = [];
    public List<StateBehaviour> Behaviours = [];
}

/// <summary>A clip in a mixture.</summary>
[Record]
public sealed class BlendClip
{
    public AnimationClip? Clip;

    /// <summary>The values of the parameters at which it plays alone.</summary>
    public Vector2 At;
}

/// <summary>A way from one state to another.</summary>
[Record]
public sealed class AnimatorTransition
{
    public string To = "";

    /// <summary>What must hold: "moving", "!moving", "speed > 2", "speed &lt; 2" or "kind = 3".</summary>
    public List<string> When = [];

    /// <summary>How often the present movement must have played before, a share of once counting too.</summary>
    public float? After;

    /// <summary>In how many seconds the one gives way to the other.</summary>
    public float Over = 0.2f;
}
