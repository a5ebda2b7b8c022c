using System.Collections;
using KX.Manager;
using KX.Utility;

namespace KX;

/// <summary>Hides what only decorates a scene where the quality level is too low for it, one thing in each frame.</summary>
[Exposed]
public sealed class GraphicQualityAdapter : Behaviour
{
    private static readonly List<GraphicQualityAdapter> immediatelyAdapterSet = [];

    private readonly List<(GameObject Thing, bool IsShown)> operateDic = [];
    private bool isSetted;

    /// <summary>For whoever designs the scene.</summary>
    public string description = "";

    /// <summary>Decides when it is first enabled, and never again.</summary>
    public bool onlySetOnce;

    /// <summary>Follows every change of the level.</summary>
    public bool immediately;

    /// <summary>What is hidden from the middle level down, from the low one down, and on the lowest.</summary>
    public GameObject?[] middleHideGoList = [];
    public GameObject?[] lowHideGoList = [];
    public GameObject?[] lowestHideGoList = [];

    static GraphicQualityAdapter() => Quality.Changed += static _ => RefreshAllImmediatelyAdapter();

    /// <summary>The level in force, as <see cref="RenderQuality"/> numbers it.</summary>
    [Exposed] public static int graphicQuality => RenderQuality.GlobalQualityLevel;

    [Exposed]
    public static void RefreshAllImmediatelyAdapter()
    {
        // What one of them shows may hold others, which join the list.
        foreach (var adapter in immediatelyAdapterSet.ToArray()) adapter.SetQuality(graphicQuality);
    }

    [Exposed]
    public void SetQuality(int level)
    {
        StopRoutines();
        operateDic.Clear();
        Plan(middleHideGoList, level is < RenderQuality.Middle or > RenderQuality.Lowest);
        Plan(lowHideGoList, level is < RenderQuality.Low or > RenderQuality.Lowest);
        Plan(lowestHideGoList, level != RenderQuality.Lowest);
        if (GameObject.ActiveInHierarchy) StartRoutine(SwitchOneEachFrame());
    }

    [Exposed] public void SetHighQuality() => SetQuality(RenderQuality.High);

    [Exposed] public void SetMiddleQuality() => SetQuality(RenderQuality.Middle);

    [Exposed] public void SetLowQuality() => SetQuality(RenderQuality.Low);

    protected override void OnAdded()
    {
        if (immediately) immediatelyAdapterSet.Add(this);
    }

    protected override void OnEnable()
    {
        if (isSetted && onlySetOnce)
        {
            // It may have been switched off on the way. If its object was not, its steps have gone on.
            StopRoutines();
            StartRoutine(SwitchOneEachFrame());
        }
        else
        {
            SetQuality(graphicQuality);
        }
        isSetted = true;
    }

    protected override void OnDestroy() => immediatelyAdapterSet.Remove(this);

    private void Plan(GameObject?[] things, bool isShown)
    {
        foreach (var thing in things)
        {
            if (!thing) continue;
            if (operateDic.Exists(known => known.Thing == thing)) GameLog.LogError($"{this} has {thing} in two of its lists. The first one counts.");
            else operateDic.Add((thing!, isShown));
        }
    }

    private IEnumerator SwitchOneEachFrame()
    {
        foreach (var (thing, isShown) in operateDic)
        {
            if (!thing || thing.ActiveSelf == isShown) continue;
            thing.SetActive(isShown);
            yield return null;
        }

        operateDic.Clear();
    }
}
