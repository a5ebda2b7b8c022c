using System.Collections;
using KX.Manager;
using KX.Utility;

namespace KX;

/// <summary>Hides decorative objects of a scene at low quality levels, and shows them again at higher ones. Changes one object per frame.</summary>
[Exposed]
public sealed class GraphicQualityAdapter : Behaviour
{
    private static readonly List<GraphicQualityAdapter> immediatelyAdapterSet = [];

    private readonly List<(GameObject Thing, bool IsShown)> operateDic = [];
    private bool isSetted;

    /// <summary>A note for designers of the scene.</summary>
    public string description = "";

    /// <summary>Whether enabling the component applies the quality level only the first time.</summary>
    public bool onlySetOnce;

    /// <summary>Whether a change of the quality level is applied at once, rather than when the component is next enabled.</summary>
    public bool immediately;

    /// <summary>Objects that are hidden at the medium quality level and below.</summary>
    public GameObject?[] middleHideGoList = [];

    /// <summary>Objects that are hidden at the low quality level and below.</summary>
    public GameObject?[] lowHideGoList = [];

    /// <summary>Objects that are hidden only at the lowest quality level.</summary>
    public GameObject?[] lowestHideGoList = [];

    static GraphicQualityAdapter() => Quality.Changed += static _ => RefreshAllImmediatelyAdapter();

    /// <summary>The current quality level, as a constant of <see cref="RenderQuality"/>.</summary>
    [Exposed] public static int graphicQuality => RenderQuality.GlobalQualityLevel;

    [Exposed]
    public static void RefreshAllImmediatelyAdapter()
    {
        // Objects that are shown may contain other adapters, which add themselves to the list.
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
            // Continues changes that were interrupted because the object was disabled. If only this component was, the routine has kept running.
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
            if (operateDic.Exists(known => known.Thing == thing)) GameLog.LogError($"{this} contains {thing} in more than one list. Only the first one is used.");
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
