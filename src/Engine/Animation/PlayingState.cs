namespace Engine.Animation;

/// <summary>A state of a layer while it plays. Its clips go in step: each is as far through as the others.</summary>
/// <param name="mostClips">How many clips any state of the layer has at most.</param>
internal sealed class PlayingState(int mostClips)
{
    private readonly float[] weights = new float[mostClips];
    private double turnsBefore;
    private bool isFresh;
    private float fadeTime;
    private float fadeLength;

    /// <summary>The place among the clips for which they are mixed.</summary>
    private Vector2? mixedFor;

    /// <summary>The clip that counts most. It says whether the state goes on for ever, and its events are heard.</summary>
    private AnimationClip? leader;

    public StatePlan Plan { get; private set; } = null!;

    /// <summary>How often it has played; a share of once counts too.</summary>
    public double Turns { get; private set; }

    /// <summary>How many seconds it takes once, at its own speed.</summary>
    public float Length { get; private set; }

    /// <summary>How much it shows, of all that plays in the layer.</summary>
    public float Weight { get; set; }

    /// <summary>How far it has come in, from 0 to 1.</summary>
    public float Presence => fadeTime < fadeLength ? Mathx.SmoothStep(fadeTime / fadeLength) : 1;

    public void Start(StatePlan plan, float turns, float fade, float[] parameters)
    {
        Plan = plan;
        Turns = turns;
        isFresh = true;
        (fadeTime, fadeLength) = (0, fade);
        mixedFor = null;
        Mix(parameters);
    }

    public void Advance(float seconds, float[] parameters)
    {
        Mix(parameters);
        // What happens at the very start is heard too.
        turnsBefore = isFresh ? Turns - 1e-5 : Turns;
        isFresh = false;
        fadeTime += seconds;
        float speed = Plan.Speed * (Plan.SpeedBy < 0 ? 1 : parameters[Plan.SpeedBy]);
        Turns += Length > 0 ? seconds * speed / Length : seconds;
    }

    /// <summary>How far the movement has carried the figure since the last time.</summary>
    public Vector3 GetTravel()
    {
        var way = Vector3.Zero;
        for (int i = 0; i < Plan.Clips.Length; i++)
            if (weights[i] > 0 && Plan.Clips[i].Clip is { Travel.Length: > 0 } clip) way += (clip.TravelAt(Turns) - clip.TravelAt(turnsBefore)) * weights[i];
        return way * Weight;
    }

    public void NoteEvents(List<ClipEvent> events) => leader.OrNull()?.NoteEvents(turnsBefore, Turns, events);

    public void AddTo(PoseMixture mixture)
    {
        float share = leader ? leader!.ShareOf(Turns) : 0;
        for (int i = 0; i < Plan.Clips.Length; i++)
            if (weights[i] > 0) Plan.Clips[i].Clip.AddTo(mixture, Plan.Clips[i].Places, share, weights[i] * Weight);
    }

    /// <summary>Shares the state out among its clips, when it has begun or its parameters have changed.</summary>
    private void Mix(float[] parameters)
    {
        float x = Plan.X < 0 ? 0 : parameters[Plan.X];
        var wanted = new Vector2(x, Plan.Y < 0 ? x : parameters[Plan.Y]);
        if (mixedFor == wanted) return;
        mixedFor = wanted;
        var clips = Plan.Clips;
        leader = clips.Length > 0 ? clips[0].Clip : null;
        Length = leader ? leader!.Length : 0;
        if (clips.Length > 0) weights[0] = 1;
        if (clips.Length < 2) return;

        BlendWeights.Find(clips, wanted, weights);
        Length = 0;
        int most = 0;
        for (int i = 0; i < clips.Length; i++)
        {
            Length += clips[i].Clip.Length * weights[i];
            if (weights[i] > weights[most]) most = i;
        }

        leader = clips[most].Clip;
    }
}
