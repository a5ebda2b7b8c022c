using Engine.UI;
using Engine.UI.Controls;

namespace KX.Utility;

/// <summary>A list of entries that may each have their own size. Only those around the view have an object; stands on the content of a scroll view.</summary>
/// <remarks>Whoever fills an entry gives it its size in the same call.</remarks>
[Exposed]
public sealed class GridAndLoopAdapt : Behaviour
{
    /// <summary>Entries don't come and go for less than this, or they would do both for ever.</summary>
    private const float Slack = 0.1f;

    /// <summary>A callback that requests a change each time would never end.</summary>
    private const int MostChangesInACall = 64;

    // A copy brings its entries along.
    [Stored] private List<LoopItem> live = [];
    [Stored] private List<RectTransform> hideItemList = [];
    [Stored] private int topRealIndex;
    [Stored] private Vector2? startPos;

    // What callbacks have requested while the list was changing.
    private Change requested;
    private int? requestedTop;
    private bool isChanging;

    /// <summary>A script has emptied the list, and has not asked for any entries since.</summary>
    private bool isEmptied;

    private ScrollView? scroll;
    private ScrollRestrictor restrictor = null!;

    /// <summary>The restrictor came with the list, and keeps to its corner.</summary>
    [Stored] private bool bringsRestrictor;

    /// <summary>What can be requested of the list, in the order in which it is done.</summary>
    [Flags]
    private enum Change
    {
        None = 0,
        Clear = 1,
        Refresh = 2,
        CloseRanks = 4,
        GoToStart = 8,
        Wrap = 16,
    }

    /// <summary>Where the list begins.</summary>
    [Exposed]
    public enum StartCorner
    {
        Top = 0,
        Left = 1,
        Bottom = 2,
        Right = 3,
    }

    // ---- Who listens; with the object of an entry, and its number --------------------------------------------

    /// <summary>Makes an object for an entry, in place of a copy of the seed.</summary>
    [Exposed] public Func<int, GameObject>? customNewChildItem { get; set; }

    /// <summary>Takes an object back, rather than having it destroyed.</summary>
    [Exposed] public Action<GameObject, int>? onDestroyChildItem { get; set; }

    [Exposed] public Action<GameObject, int>? onUpdateItem { get; set; }

    [Exposed] public Action<GameObject, int>? onChildEnterViewPort { get; set; }

    [Exposed] public Action<GameObject, int>? onChildExitViewPort { get; set; }

    [Exposed] public Action? onRefreshComplete { get; set; }

    // ---- How it is -------------------------------------------------------------------------------------------

    [Exposed] public StartCorner startCorner;

    /// <summary>Shows entries beyond the last and before the first, too, where a script has gone there.</summary>
    [Exposed] public bool isLoopMode;

    /// <summary>The first entry, and the one behind the last.</summary>
    [Exposed] public int minIndex;
    [Exposed] public int maxIndex;

    [Exposed] public float spacing;

    /// <summary>Entries are ready so far beyond the view.</summary>
    [Exposed] public float cullOffset = 10;

    /// <summary>The width or height of an entry that gets none.</summary>
    [Exposed] public int minSize = 10;

    /// <summary>What entries are copied from; the content's first child unless it is set.</summary>
    [Exposed] public GameObject? itemSeed;

    [Exposed] public int childCount => live.Count;

    private RectTransform Content => (RectTransform)Transform;

    private int Axis => startCorner is StartCorner.Left or StartCorner.Right ? 0 : 1;

    private int Direction => startCorner is StartCorner.Left or StartCorner.Bottom ? 1 : -1;

    /// <summary>Where entries stay that don't fill the view.</summary>
    private ScrollRestrictor.StartCorner RestingCorner => startCorner switch
    {
        StartCorner.Left => ScrollRestrictor.StartCorner.Left,
        StartCorner.Bottom => ScrollRestrictor.StartCorner.Bottom,
        StartCorner.Right => ScrollRestrictor.StartCorner.Right,
        _ => ScrollRestrictor.StartCorner.Top,
    };

    private int LastIndex => topRealIndex + live.Count - 1;

    // ---- What scripts do with it -----------------------------------------------------------------------------

    [Exposed]
    public void SetItemSeed(GameObject? seed)
    {
        if (!seed) return;
        itemSeed = seed;
        seed!.Name = "seed";
        seed.SetActive(false);
    }

    /// <summary>Says which entries there are. <see cref="CheckWrapContent"/> shows them.</summary>
    [Exposed] public void SetWrapLimit(int minIndex, int maxIndex) => (this.minIndex, this.maxIndex, isEmptied) = (minIndex, maxIndex, false);

    [Exposed]
    public void ResetTopRealIndex(int realIndex)
    {
        if (isChanging) requestedTop = realIndex;
        else topRealIndex = realIndex;
    }

    /// <summary>Shows an entry as the first in view.</summary>
    [Exposed]
    public void LocationToRealIndexOnTop(int realIndex)
    {
        isEmptied = false;
        ResetTopRealIndex(realIndex);
        Request(Change.Refresh | Change.GoToStart);
    }

    [Exposed] public void InitChildItems() => CheckWrapContent();

    /// <summary>Removes all objects. The list stays empty until a script sets its entries or has it filled.</summary>
    [Exposed]
    public void ClearChild()
    {
        isEmptied = true;
        // What was requested before has no object to apply to.
        requested = Change.None;
        Request(Change.Clear);
    }

    /// <summary>Fills all entries anew that have an object.</summary>
    [Exposed] public void RefreshChildData() => Request(Change.Refresh);

    /// <summary>Closes the ranks when entries have changed their sizes.</summary>
    [Exposed] public void Reposition() => Request(Change.CloseRanks);

    /// <summary>Goes back to where the list began, with the entry first that is first now.</summary>
    [Exposed]
    public void ResetPosition()
    {
        isEmptied = false;
        Request(Change.GoToStart);
    }

    /// <summary>Goes to the first of the entries that have an object.</summary>
    [Exposed]
    public void SetContentToCurTop()
    {
        switch (startCorner)
        {
            case StartCorner.Top: restrictor.SetTop(); break;
            case StartCorner.Left: restrictor.SetLeft(); break;
            case StartCorner.Bottom: restrictor.SetBottom(); break;
            default: restrictor.SetRight(); break;
        }
    }

    /// <summary>Goes to the last of the entries that have an object.</summary>
    [Exposed]
    public void SetContentToCurTrail()
    {
        switch (startCorner)
        {
            case StartCorner.Top: restrictor.SetBottom(); break;
            case StartCorner.Left: restrictor.SetRight(); break;
            case StartCorner.Bottom: restrictor.SetTop(); break;
            default: restrictor.SetLeft(); break;
        }
    }

    /// <summary>Whether the whole of the first entry is in view.</summary>
    [Exposed]
    public bool CheckScrollInTop()
    {
        int first = live.FindIndex(static item => item.IsInView);
        return HasEnds && first >= 0 && (topRealIndex + first < minIndex || (topRealIndex + first == minIndex && SpanOf(first).Start > FindView().Start - Slack));
    }

    /// <summary>Whether the whole of the last entry is in view.</summary>
    [Exposed]
    public bool CheckScrollInTrail()
    {
        int last = live.FindLastIndex(static item => item.IsInView);
        return HasEnds && last >= 0 && (topRealIndex + last >= maxIndex || (topRealIndex + last == maxIndex - 1 && SpanOf(last).End < FindView().End + Slack));
    }

    /// <summary>Has the entries that are there now fill the view.</summary>
    [Exposed]
    public void CheckWrapContent()
    {
        isEmptied = false;
        Request(Change.Wrap);
    }

    // ---- Changes, one after the other ------------------------------------------------------------------------

    /// <summary>Changes the list. What a callback requests meanwhile is done when the current change is complete, and what is requested before the list was ever active, then.</summary>
    private void Request(Change change)
    {
        requested |= change;
        if (isChanging || !scroll) return;
        isChanging = true;
        try
        {
            for (int i = 0; requested != Change.None; i++)
            {
                var now = requested;
                requested = Change.None;
                if (i < MostChangesInACall) Apply(now);
                else GameLog.LogError($"{Name}: a callback requests another change each time.");
            }
        }
        finally
        {
            isChanging = false;
        }
    }

    private void Apply(Change change)
    {
        if (change.HasFlag(Change.Clear)) RemoveAll();
        (topRealIndex, requestedTop) = (requestedTop ?? topRealIndex, null);
        if (change.HasFlag(Change.Refresh))
            for (int i = 0; i < live.Count; i++) UpdateItem(i);
        if (change.HasFlag(Change.GoToStart)) GoToStart();
        for (int i = 1; i < live.Count && change != Change.Wrap; i++) Append(i);
        if ((change & (Change.GoToStart | Change.Wrap)) != 0) Wrap();
    }

    private void RemoveAll()
    {
        for (int i = live.Count - 1; i >= 0; i--) Remove(live[i].Object!, topRealIndex + i);
        for (int i = hideItemList.Count - 1; i >= 0; i--) Remove(hideItemList[i], topRealIndex + i);
        live.Clear();
        hideItemList.Clear();
    }

    private void GoToStart()
    {
        scroll!.StopMovement();
        Content.AnchoredPosition = new Vector2(scroll.Horizontal ? startPos!.Value.X : Content.AnchoredPosition.X, scroll.Vertical ? startPos!.Value.Y : Content.AnchoredPosition.Y);
        // A list that a script has turned round begins at the other end of the view.
        var view = FindView();
        if (live.Count > 0) Move(live[0].Object!, (view.Start <= 0 && view.End > 0 ? 0 : view.Start) - SpanOf(0).Start);
    }

    private void Wrap()
    {
        var limits = (minIndex, maxIndex);
        var view = FindView();
        if (bringsRestrictor) restrictor.startCorner = RestingCorner;
        if (!isLoopMode) RetireTheLost();
        if (minIndex >= maxIndex && !isLoopMode) return;
        if (live.Count == 0) Begin(view.Start);
        if (live.Count == 0) return;
        Fill(view.Start - cullOffset, view.End + cullOffset);
        onRefreshComplete?.Invoke();
        for (int i = 0; i < live.Count; i++) Notice(i, SpanOf(i) is var at && at.End >= view.Start && at.Start <= view.End);
        if (!isEmptied && limits != (minIndex, maxIndex)) requested |= Change.Wrap;
    }

    // ---- Its life --------------------------------------------------------------------------------------------

    protected override void OnAdded()
    {
        scroll = GetComponentInParent<ScrollView>(includeInactive: true)!;
        startPos ??= Content.AnchoredPosition;
        Content.SizeDelta = Vector2.Zero;
        minSize = Math.Max(1, minSize);
        SetItemSeed(itemSeed.OrNull() ?? (Transform.ChildCount > 0 ? Transform.GetChild(0).GameObject : null));
        restrictor = scroll.GetComponent<ScrollRestrictor>() ?? AddRestrictor();
    }

    protected override void OnEnable()
    {
        scroll!.Moved += OnMoved;
        Request(isEmptied ? Change.None : Change.Wrap);
    }

    protected override void OnDisable() => scroll!.Moved -= OnMoved;

    private void OnMoved()
    {
        if (!isEmptied) Request(Change.Wrap);
    }

    private ScrollRestrictor AddRestrictor()
    {
        bringsRestrictor = true;
        return scroll!.GameObject.AddComponent<ScrollRestrictor>();
    }

    // ---- Entries come and go ---------------------------------------------------------------------------------

    private bool HasEnds => !isLoopMode && minIndex < maxIndex;

    /// <summary>Those that the list doesn't have any more.</summary>
    private void RetireTheLost()
    {
        while (live.Count > 0 && LastIndex >= maxIndex) Retire(live.Count - 1);
        while (live.Count > 0 && topRealIndex < minIndex) Retire(0);
    }

    private void Begin(float start)
    {
        if (!isLoopMode) topRealIndex = Math.Clamp(topRealIndex, minIndex, maxIndex - 1);
        if (Insert(0)) Move(live[0].Object!, start - SpanOf(0).Start);
    }

    /// <summary>What is left behind at one end is used again at the other, so that no leap makes more objects than fill the view.</summary>
    private void Fill(float start, float end)
    {
        while (SpanOf(live.Count - 1).End < end + Slack && LastIndex + 1 < maxIndex && Insert(live.Count))
        {
            Append(live.Count - 1);
            RetireBefore(start);
        }

        while (SpanOf(0).Start > start - Slack && topRealIndex > minIndex && Insert(-1))
        {
            Move(live[0].Object!, SpanOf(1).Start - spacing - SpanOf(0).End);
            RetireBehind(end);
        }

        RetireBefore(start);
        RetireBehind(end);
    }

    private void RetireBefore(float start)
    {
        while (live.Count > 1 && SpanOf(0).End < start - spacing - (2 * Slack)) Retire(0);
    }

    private void RetireBehind(float end)
    {
        while (live.Count > 1 && SpanOf(live.Count - 1).Start > end + spacing + (2 * Slack)) Retire(live.Count - 1);
    }

    /// <summary>Gives an entry an object, and has it filled.</summary>
    /// <param name="at">Its place among those that have one; -1 for the one before them.</param>
    private bool Insert(int at)
    {
        if (GetObject(topRealIndex + at) is not { } thing) return false;
        if (at < 0) (topRealIndex, at) = (topRealIndex - 1, 0);
        live.Insert(at, new LoopItem { Object = thing });
        live[at].Show(true);
        UpdateItem(at);
        return true;
    }

    private RectTransform? GetObject(int entry)
    {
        if (hideItemList.Count > 0)
        {
            var old = hideItemList[0];
            hideItemList.RemoveAt(0);
            return old;
        }

        var made = customNewChildItem?.Invoke(entry) ?? (itemSeed ? GameObject.Instantiate(itemSeed!, Transform) : null);
        if (made.OrNull()?.Transform is not RectTransform thing) return null;
        if (thing.Parent != Transform) thing.SetParent(Transform, keepWorldPlacement: false);
        made!.SetActive(true);
        return thing;
    }

    private void UpdateItem(int at)
    {
        var thing = live[at].Object!;
        onUpdateItem?.Invoke(thing.GameObject, topRealIndex + at);
        for (int axis = 0; axis < 2; axis++)
            if (thing.Rect.Size[axis] == 0) thing.SetSize(axis, minSize);
    }

    private void Retire(int at)
    {
        Notice(at, isInView: false);
        live[at].Show(false);
        hideItemList.Add(live[at].Object!);
        live.RemoveAt(at);
        if (at == 0) topRealIndex++;
    }

    private void Remove(RectTransform thing, int entry)
    {
        if (onDestroyChildItem is not null) onDestroyChildItem(thing.GameObject, entry);
        else Destroy(thing.GameObject);
    }

    private void Notice(int at, bool isInView)
    {
        var item = live[at];
        if (item.IsInView == isInView) return;
        item.IsInView = isInView;
        (isInView ? onChildEnterViewPort : onChildExitViewPort)?.Invoke(item.Object!.GameObject, topRealIndex + at);
    }

    // ---- Where they lie, on the way from the beginning of the list to its end --------------------------------

    private (float Start, float End) FindView() => Along(scroll!.View.RectIn(Transform));

    private (float Start, float End) SpanOf(int at)
    {
        var thing = live[at].Object!;
        var place = thing.LocalPosition;
        return Along(thing.Rect with { X = thing.Rect.X + place.X, Y = thing.Rect.Y + place.Y });
    }

    private (float Start, float End) Along(Rect rect) => Direction > 0 ? (rect.Min[Axis], rect.Max[Axis]) : (-rect.Max[Axis], -rect.Min[Axis]);

    private void Append(int at) => Move(live[at].Object!, SpanOf(at - 1).End + spacing - SpanOf(at).Start);

    private void Move(RectTransform thing, float way)
    {
        var place = thing.AnchoredPosition;
        place[Axis] += way * Direction;
        thing.AnchoredPosition = place;
    }
}
