namespace Engine.Animation;

/// <summary>A state of a layer during playback. Its clips are synchronized: all have the same normalized time.</summary>
/// <param name="maxClips">The maximum number of clips of any state in the layer.</param>
internal sealed class PlayingState(int maxClips)
{
    private readonly float[] weights = new float[maxClips];
    private double turnsBefore;
    private bool isFresh;
    private float fadeTime;
    private float crossFadeSeconds;

    /// <summary>The blend parameters for which the weights were computed; null before that.</summary>
    private Vector2? weightsFor;

    /// <summary>
    /// The clip with the greatest weight; null without clips. Its wrap mode applies to the whole pose, and only its events are raised.
    /// </summary>
    private AnimationClip? leader;

    public StateMachineState Plan { get; private set; } = null!;

    /// <summary>The normalized time: the number of passes through the clips, fractions included.</summary>
    public double Turns { get; private set; }

    /// <summary>The duration of one pass in seconds at speed 1: the weighted mean of the clips.</summary>
    public float Length { get; private set; }

    /// <summary>The weight of the state in the layer's pose, 0 to 1. The weights of all playing states add up to 1.</summary>
    public float Weight { get; set; }

    /// <summary>The progress of the cross-fade to this state, 0 to 1.</summary>
    public float FadeProgress => fadeTime < crossFadeSeconds ? Mathx.SmoothStep(fadeTime / crossFadeSeconds) : 1;

    public void Start(StateMachineState plan, float turns, float fade, float[] parameters)
    {
        Plan = plan;
        Turns = turns;
        isFresh = true;
        (fadeTime, crossFadeSeconds) = (0, fade);
        weightsFor = null;
        UpdateWeights(parameters);
    }

    public void Advance(float seconds, float[] parameters)
    {
        UpdateWeights(parameters);
        // Includes events at time 0.
        turnsBefore = isFresh ? Turns - 1e-5 : Turns;
        isFresh = false;
        fadeTime += seconds;
        float speed = Plan.Speed * (Plan.SpeedBy < 0 ? 1 : parameters[Plan.SpeedBy]);
        Turns += Length > 0 ? seconds * speed / Length : seconds;
    }

    /// <summary>Returns the root motion of this frame, multiplied by the state's weight.</summary>
    public Vector3 GetRootMotion()
    {
        var motion = Vector3.Zero;
        for (int i = 0; i < Plan.Clips.Length; i++)
            if (weights[i] > 0 && Plan.Clips[i].Clip is { Travel.Length: > 0 } clip) motion += (clip.RootMotionAt(Turns) - clip.RootMotionAt(turnsBefore)) * weights[i];
        return motion * Weight;
    }

    public void CollectEvents(List<ClipEvent> events) => leader.OrNull()?.CollectEvents(turnsBefore, Turns, events);

    public void AddTo(PoseBlend blend)
    {
        float progress = leader ? leader!.ProgressAt(Turns) : 0;
        for (int i = 0; i < Plan.Clips.Length; i++)
            if (weights[i] > 0) Plan.Clips[i].Clip.AddTo(blend, Plan.Clips[i].ChannelIndices, progress, weights[i] * Weight);
    }

    /// <summary>Computes the weights of the clips, if the state has just started or its parameters have changed.</summary>
    private void UpdateWeights(float[] parameters)
    {
        float x = Plan.X < 0 ? 0 : parameters[Plan.X];
        var wanted = new Vector2(x, Plan.Y < 0 ? x : parameters[Plan.Y]);
        if (weightsFor == wanted) return;
        weightsFor = wanted;
        var clips = Plan.Clips;
        leader = clips.Length > 0 ? clips[0].Clip : null;
        Length = leader ? leader!.Length : 0;
        if (clips.Length > 0) weights[0] = 1;
        if (clips.Length < 2) return;

        BlendTree.ComputeWeights(clips, wanted, weights);
        Length = 0;
        int heaviest = 0;
        for (int i = 0; i < clips.Length; i++)
        {
            Length += clips[i].Clip.Length * weights[i];
            if (weights[i] > weights[heaviest]) heaviest = i;
        }

        leader = clips[heaviest].Clip;
    }
}
