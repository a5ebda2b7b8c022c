using Engine.Rendering;
using Engine.Rendering.Particles;

namespace KX.Game;

/// <summary>A thunderstorm with repeated strikes of several bolts. In each strike, one random bolt may flash for longer than the others.</summary>
public class Effect_Lightning_a : Behaviour
{
    private const float ForEver = 999999;

    public bool isAct = true;

    /// <summary>Seconds from the end of a strike to the next one; 0 for a single strike that never ends.</summary>
    public float CDTime = 1;

    /// <summary>The minimum duration of a strike in seconds. Each lasts up to one second longer, at random.</summary>
    public float countingTime = 1;

    /// <summary>The parent of the bolts.</summary>
    public GameObject? lightning;
    public List<ParticleSystem> effects = [];

    private readonly List<Effect_Lightning_b> lightnings = [];
    private float cd;
    private float ct;

    protected override void OnAdded()
    {
        if (!lightning) return;
        lightning.SetActive(false);
        lightning.GetComponentsInChildren(lightnings, includeInactive: true);
    }

    protected override void OnEnable() => (cd, ct) = (0, 0);

    protected override void OnFrame()
    {
        if (!isAct || !lightning) return;
        if (ct > 0)
        {
            ct -= Time.DeltaTime;
        }
        else if (cd > 0)
        {
            if (lightning.ActiveSelf) End(lightning);
            cd -= Time.DeltaTime;
        }
        else
        {
            Strike(lightning);
        }
    }

    private void Strike(GameObject lightning)
    {
        lightning.SetActive(true);
        foreach (var effect in effects) effect.Play();
        cd = CDTime;
        ct = CDTime > 0 ? countingTime + SharedRandom.Value : ForEver;
        int longest = SharedRandom.Range(0, lightnings.Count);
        for (int i = 0; i < lightnings.Count; i++) lightnings[i].countingTime = i == longest ? ct : ct * 0.3f;
    }

    private void End(GameObject lightning)
    {
        lightning.SetActive(false);
        foreach (var effect in effects) effect.Stop();
    }
}

/// <summary>One bolt of lightning: its points jitter, and it is visible only at times.</summary>
public class Effect_Lightning_b : Behaviour
{
    /// <summary>The maximum offset of each point, which jumps randomly along the line from its original position to there.</summary>
    public List<Vector3> offsetV = [];
    public float CDTime = 1;

    /// <summary>The probability, from 0 to 1, that the bolt becomes visible after a pause.</summary>
    public float prob = 0.5f;

    /// <summary>How long the bolt is visible each time, in seconds. Set by <see cref="Effect_Lightning_a"/>.</summary>
    [Runtime] public float countingTime;

    private LineRenderer? line;
    private Vector3[] defPoss = [];
    private float cd;
    private float ct;

    protected override void OnAdded()
    {
        line = GetComponent<LineRenderer>();
        if (!line) return;
        defPoss = line.Points;
        while (offsetV.Count < defPoss.Length) offsetV.Add(default);
    }

    protected override void OnEnable()
    {
        (cd, ct) = (0, 0);
        if (line) line.Enabled = false;
    }

    protected override void OnFrame()
    {
        if (!line) return;
        for (int i = 0; i < defPoss.Length; i++) line.SetPoint(i, defPoss[i] + (offsetV[i] * SharedRandom.Value));
        if (ct > 0)
        {
            ct -= Time.DeltaTime;
        }
        else if (cd > 0)
        {
            line.Enabled = false;
            cd -= Time.DeltaTime;
        }
        else
        {
            (cd, ct) = (CDTime, countingTime);
            line.Enabled = SharedRandom.Value <= prob;
        }
    }
}
