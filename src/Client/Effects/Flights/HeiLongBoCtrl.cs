namespace KX.Game;

/// <summary>A wave whose parts break out of the ground one after the other, first those with the head of an animal.</summary>
public class HeiLongBoCtrl : Behaviour
{
    /// <summary>Seconds from the appearance of one part of the wave to the next.</summary>
    public float delayInterval = 0.02f;

    /// <summary>The number of wave parts that have an animal's head. They are chosen at random.</summary>
    public int showCount;

    /// <summary>For each part of the wave, the variant with an animal's head.</summary>
    public List<GameObject> longtouGoList = [];

    /// <summary>For each part of the wave, the variant without a head, in the order of <see cref="longtouGoList"/>.</summary>
    public List<GameObject> noLongTouGoList = [];

    [Runtime] public List<int> longtouShowIndexList = [];
    [Runtime] public List<int> noLongTouShowIndexList = [];
    [Runtime] public List<GameObject> showGoList = [];
    [Runtime] public int showIndex;

    private IntervalTimer timer;

    protected override void OnAdded() => showCount = Math.Min(showCount, longtouGoList.Count);

    protected override void OnEnable()
    {
        foreach (var piece in longtouGoList) piece.SetActive(false);
        foreach (var piece in noLongTouGoList) piece.SetActive(false);
        Choose();
        showIndex = 0;
        timer.Begin(atOnce: true);
    }

    protected override void OnFrame()
    {
        for (int due = timer.Advance(delayInterval); due > 0 && showIndex < showGoList.Count; due--) showGoList[showIndex++].SetActive(true);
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
