namespace KX.Game;

/// <summary>Lets a wave break out of the ground piece by piece. Some of its pieces wear a head.</summary>
public class HeiLongBoCtrl : Behaviour
{
    /// <summary>Seconds from piece to piece.</summary>
    public float delayInterval = 0.02f;

    /// <summary>How many wear a head.</summary>
    public int showCount;

    /// <summary>Each place of the wave has two pieces: one with a head, and one without.</summary>
    public List<GameObject> longtouGoList = [];
    public List<GameObject> noLongTouGoList = [];

    [Runtime] public List<int> longtouShowIndexList = [];
    [Runtime] public List<int> noLongTouShowIndexList = [];
    [Runtime] public List<GameObject> showGoList = [];
    [Runtime] public int showIndex;

    private IntervalTimer pace;

    protected override void OnAdded() => showCount = Math.Min(showCount, longtouGoList.Count);

    protected override void OnEnable()
    {
        foreach (var piece in longtouGoList) piece.SetActive(false);
        foreach (var piece in noLongTouGoList) piece.SetActive(false);
        Choose();
        showIndex = 0;
        pace.Begin(atOnce: true);
    }

    protected override void OnFrame()
    {
        if (showIndex < showGoList.Count && pace.IsDue(Time.DeltaTime, delayInterval)) showGoList[showIndex++].SetActive(true);
    }

    private void Choose()
    {
        longtouShowIndexList.Clear();
        noLongTouShowIndexList.Clear();
        showGoList.Clear();
        if (longtouGoList.Count == 0) return;
        while (longtouShowIndexList.Count < showCount)
        {
            int place = SharedRandom.Range(0, longtouGoList.Count);
            if (longtouShowIndexList.Contains(place)) continue;
            longtouShowIndexList.Add(place);
            showGoList.Add(longtouGoList[place]);
        }

        for (int place = 0; place < noLongTouGoList.Count; place++)
        {
            if (longtouShowIndexList.Contains(place)) continue;
            noLongTouShowIndexList.Add(place);
            showGoList.Add(noLongTouGoList[place]);
        }
    }
}
