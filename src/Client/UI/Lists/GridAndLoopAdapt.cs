using Engine.UI;
using Engine.UI.Controls;

namespace KX.Utility;

/// <summary>
/// A virtualized list whose entries can differ in size. Only entries near the view have an object. Attached to the content of a scroll
/// view.
/// </summary>
/// <remarks>The callback that fills an entry must also set its size.</remarks>
[Exposed]
public sealed class GridAndLoopAdapt : Behaviour
{
    /// <summary>
    /// The tolerance at the edges of the view, in interface units. Without it, an entry could be created and removed again endlessly.
    /// </summary>
    private const float Tolerance = 0.1f;

    private readonly RequestLoop changes;

    /// <summary>The entries that have an object. Stored, so that a copy of the list keeps them.</summary>
    [Stored] private List<LoopItem> live = [];
    /// <summary>Spare objects for entries. Stored, so that a copied list finds the copies of them.</summary>
    [Stored] private List<RectTransform> hideItemList = [];
    /// <summary>The index of the first entry that has an object. Stored, so that a copy of the list keeps it.</summary>
    [Stored] private int topRealIndex;
    /// <summary>The initial position of the content. Stored, so that a copy of a scrolled list can be reset to it.</summary>
    [Stored] private Vector2? startPos;

    // Changes that are requested, but not applied yet: by callbacks during another change, or before the list was first active.
    private Change requested;
    private int? requestedTop;

    /// <summary>Whether a script has cleared the list, and has not requested any entries since.</summary>
    private bool isEmptied;

    private ScrollView? scroll;
    private ScrollRestrictor restrictor = null!;

    /// <summary>
    /// Whether the list has added its <see cref="ScrollRestrictor"/> itself, and therefore sets the restrictor's
    /// <see cref="ScrollRestrictor.startCorner"/>.
    /// </summary>
    [Stored] private bool bringsRestrictor;

    public GridAndLoopAdapt() => changes = new RequestLoop(this, ApplyNext);

    /// <summary>The changes to the list that <see cref="Request"/> can apply.</summary>
    [Flags]
    private enum Change
    {
        None = 0,
        Clear = 1,
        Refresh = 2,
        Reposition = 4,
        GoToStart = 8,
        Wrap = 16,
    }

    /// <summary>The side of the view at which the list begins.</summary>
    [Exposed]
    public enum StartCorner
    {
        Top = 0,
        Left = 1,
        Bottom = 2,
        Right = 3,
    }

    // ---- Callbacks, with the object of an entry and its index ------------------------------------------------

    /// <summary>
    /// Creates the object of the entry with this index, instead of a copy of <see cref="itemSeed"/>. The object is later reused for other entries.
    /// </summary>
    [Exposed] public Func<int, GameObject>? customNewChildItem { get; set; }

    /// <summary>
    /// Called by <see cref="ClearChild"/> to remove each object, with the index of its entry. For an unused object, the index has no meaning. Without
    /// a subscriber, the objects are destroyed.
    /// </summary>
    [Exposed] public Action<GameObject, int>? onDestroyChildItem { get; set; }

    /// <summary>Called to fill an object with its entry: when it is created or reused, and when the list is refreshed.</summary>
    [Exposed] public Action<GameObject, int>? onUpdateItem { get; set; }

    [Exposed] public Action<GameObject, int>? onChildEnterViewPort { get; set; }

    [Exposed] public Action<GameObject, int>? onChildExitViewPort { get; set; }

    [Exposed] public Action? onRefreshComplete { get; set; }

    // ---- Settings --------------------------------------------------------------------------------------------

    [Exposed] public StartCorner startCorner;

    /// <summary>
    /// Whether scripts can scroll to an entry outside the range from <see cref="minIndex"/> to <see cref="maxIndex"/>. Players can't.
    /// </summary>
    [Exposed] public bool isLoopMode;

    /// <summary>The lowest index of the list's entries, in view or not.</summary>
    [Exposed] public int minIndex;
    /// <summary>The index after the last entry of the list. Not a count: <see cref="minIndex"/> may be negative.</summary>
    [Exposed] public int maxIndex;

    [Exposed] public float spacing;

    /// <summary>The distance beyond the view, in interface units, up to which entries already have objects.</summary>
    [Exposed] public float cullOffset = 10;

    /// <summary>The width or height that an entry is given when its own is 0.</summary>
    [Exposed] public int minSize = 10;

    /// <summary>The template of the entries; by default, the first child of the content.</summary>
    [Exposed] public GameObject? itemSeed;

    [Exposed] public int childCount => live.Count;

    private RectTransform Content => (RectTransform)Transform;

    private int Axis => startCorner is StartCorner.Left or StartCorner.Right ? 0 : 1;

    private int Direction => startCorner is StartCorner.Left or StartCorner.Bottom ? 1 : -1;

    /// <summary>The side of the view to which the entries are aligned when they don't fill it.</summary>
    private ScrollRestrictor.StartCorner RestingCorner => startCorner switch
    {
        StartCorner.Left => ScrollRestrictor.StartCorner.Left,
        StartCorner.Bottom => ScrollRestrictor.StartCorner.Bottom,
        StartCorner.Right => ScrollRestrictor.StartCorner.Right,
        _ => ScrollRestrictor.StartCorner.Top,
    };

    private int LastIndex => topRealIndex + live.Count - 1;

    // ---- For scripts -----------------------------------------------------------------------------------------

    [Exposed]
    public void SetItemSeed(GameObject? seed)
    {
        if (!seed) return;
        itemSeed = seed;
        seed!.Name = "seed";
        seed.SetActive(false);
    }

    /// <summary>
    /// Sets which entries exist: those from "minIndex" up to, but without "maxIndex". <see cref="CheckWrapContent"/> shows them.
    /// </summary>
    [Exposed] public void SetWrapLimit(int minIndex, int maxIndex) => (this.minIndex, this.maxIndex, isEmptied) = (minIndex, maxIndex, false);

    [Exposed]
    public void ResetTopRealIndex(int realIndex)
    {
        if (changes.IsRunning) requestedTop = realIndex;
        else topRealIndex = realIndex;
    }

    /// <summary>Scrolls until an entry is the first in view, or the end of the list is reached, and refills the entries.</summary>
    [Exposed]
    public void LocationToRealIndexOnTop(int realIndex)
    {
        isEmptied = false;
        ResetTopRealIndex(realIndex);
        Request(Change.Refresh | Change.GoToStart);
    }

    [Exposed] public void InitChildItems() => CheckWrapContent();

    /// <summary>Removes the objects of all entries. Scrolling doesn't create them again, but <see cref="CheckWrapContent"/> does.</summary>
    [Exposed]
    public void ClearChild()
    {
        isEmptied = true;
        // What was requested before has no object to apply to.
        requested = Change.None;
        Request(Change.Clear);
    }

    /// <summary>Calls <see cref="onUpdateItem"/> again for all entries that have a game object.</summary>
    [Exposed] public void RefreshChildData() => Request(Change.Refresh);

    /// <summary>
    /// Repositions the entries that have an object, after some have changed their size. <see cref="CheckWrapContent"/> then fills gaps in the view.
    /// </summary>
    [Exposed] public void Reposition() => Request(Change.Reposition);

    /// <summary>
    /// Moves the content to its initial position, and aligns the first entry that has an object with the beginning of the view.
    /// </summary>
    [Exposed]
    public void ResetPosition()
    {
        isEmptied = false;
        Request(Change.GoToStart);
    }

    /// <summary>Scrolls to the beginning of the first entry that has an object, not of the whole list.</summary>
    [Exposed]
    public void SetContentToCurTop()
    {
        if (!scroll) return;
        switch (startCorner)
        {
            case StartCorner.Top: restrictor.SetTop(); break;
            case StartCorner.Left: restrictor.SetLeft(); break;
            case StartCorner.Bottom: restrictor.SetBottom(); break;
            default: restrictor.SetRight(); break;
        }
    }

    /// <summary>Scrolls to the end of the last entry that has an object, not of the whole list.</summary>
    [Exposed]
    public void SetContentToCurTrail()
    {
        if (!scroll) return;
        switch (startCorner)
        {
            case StartCorner.Top: restrictor.SetBottom(); break;
            case StartCorner.Left: restrictor.SetRight(); break;
            case StartCorner.Bottom: restrictor.SetTop(); break;
            default: restrictor.SetLeft(); break;
        }
    }

    /// <summary>Whether the beginning of the first entry is in view. Always false for an empty list and in <see cref="isLoopMode"/>.</summary>
    [Exposed]
    public bool CheckScrollInTop()
    {
        int first = live.FindIndex(static item => item.IsInView);
        return HasEnds && first >= 0 && (topRealIndex + first < minIndex || (topRealIndex + first == minIndex && SpanOf(first).Start > FindView().Start - Tolerance));
    }

    /// <summary>Whether the end of the last entry is in view. Always false for an empty list and in <see cref="isLoopMode"/>.</summary>
    [Exposed]
    public bool CheckScrollInTrail()
    {
        int last = live.FindLastIndex(static item => item.IsInView);
        return HasEnds && last >= 0 && (topRealIndex + last >= maxIndex || (topRealIndex + last == maxIndex - 1 && SpanOf(last).End < FindView().End + Tolerance));
    }

    /// <summary>Fills the view with entries after <see cref="minIndex"/> or <see cref="maxIndex"/> has changed.</summary>
    [Exposed]
    public void CheckWrapContent()
    {
        isEmptied = false;
        Request(Change.Wrap);
    }

    // ---- Change requests -------------------------------------------------------------------------------------

    /// <summary>Applies a change. Deferred while another change is being applied, and until the list is first active.</summary>
    private void Request(Change change)
    {
        requested |= change;
        if (scroll) changes.Run();
    }

    private bool ApplyNext()
    {
        if (requested == Change.None) return false;
        var change = requested;
        requested = Change.None;
        if (change.HasFlag(Change.Clear)) RemoveAll();
        (topRealIndex, requestedTop) = (requestedTop ?? topRealIndex, null);
        bool hadItems = live.Count > 0;
        if (change.HasFlag(Change.Refresh)) UpdateItems();
        // The list has become shorter, and none of the entries in view exists any more.
        if (hadItems && live.Count == 0) change |= Change.Wrap;
        if (change.HasFlag(Change.GoToStart)) GoToStart();
        for (int i = 1; i < live.Count && change != Change.Wrap; i++) Append(i);
        if ((change & (Change.GoToStart | Change.Wrap)) != 0) Wrap();
        return true;
    }

    private void UpdateItems()
    {
        // After a jump to the end of the list, some objects would show entries beyond it.
        if (!isLoopMode) RetireRemovedEntries();
        for (int i = 0; i < live.Count; i++) UpdateItem(i);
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
        // When a script has reversed the direction, the list begins at the other end of the view.
        var view = FindView();
        if (live.Count > 0) Move(live[0].Object!, (view.Start <= 0 && view.End > 0 ? 0 : view.Start) - SpanOf(0).Start);
    }

    private void Wrap()
    {
        var limits = (minIndex, maxIndex);
        var view = FindView();
        if (bringsRestrictor) restrictor.startCorner = RestingCorner;
        if (!isLoopMode) RetireRemovedEntries();
        if (minIndex >= maxIndex && !isLoopMode) return;
        if (live.Count == 0) Begin(view.Start);
        if (live.Count == 0) return;
        Fill(view.Start - cullOffset, view.End + cullOffset);
        onRefreshComplete?.Invoke();
        for (int i = 0; i < live.Count; i++) SetInView(i, SpanOf(i) is var at && at.End >= view.Start && at.Start <= view.End);
        if (!isEmptied && limits != (minIndex, maxIndex)) requested |= Change.Wrap;
    }

    // ---- Life cycle ------------------------------------------------------------------------------------------

    protected override void OnAdded()
    {
        scroll = this.FindScrollView();
        if (!scroll) return;
        startPos ??= Content.AnchoredPosition;
        Content.SizeDelta = Vector2.Zero;
        minSize = Math.Max(1, minSize);
        SetItemSeed(itemSeed.OrNull() ?? (Transform.ChildCount > 0 ? Transform.GetChild(0).GameObject : null));
        restrictor = scroll!.GetComponent<ScrollRestrictor>() ?? AddRestrictor();
    }

    protected override void OnEnable()
    {
        if (!scroll) return;
        scroll!.Moved += OnMoved;
        Request(isEmptied ? Change.None : Change.Wrap);
    }

    protected override void OnDisable()
    {
        if (scroll) scroll!.Moved -= OnMoved;
    }

    private void OnMoved()
    {
        if (!isEmptied) Request(Change.Wrap);
    }

    private ScrollRestrictor AddRestrictor()
    {
        bringsRestrictor = true;
        return scroll!.GameObject.AddComponent<ScrollRestrictor>();
    }

    // ---- Creation and reuse of objects -----------------------------------------------------------------------

    private bool HasEnds => !isLoopMode && minIndex < maxIndex;

    /// <summary>Hides the objects of entries that no longer exist, and keeps these objects for reuse.</summary>
    private void RetireRemovedEntries()
    {
        while (live.Count > 0 && LastIndex >= maxIndex) Retire(live.Count - 1);
        while (live.Count > 0 && topRealIndex < minIndex) Retire(0);
    }

    private void Begin(float start)
    {
        if (!isLoopMode) topRealIndex = Math.Clamp(topRealIndex, minIndex, maxIndex - 1);
        if (Insert(0)) Move(live[0].Object!, start - SpanOf(0).Start);
    }

    /// <summary>
    /// Creates the objects of the entries within a range along the scroll axis. Reuses objects that leave the range, so that a jump creates no more
    /// than fill the view.
    /// </summary>
    private void Fill(float start, float end)
    {
        while (SpanOf(live.Count - 1).End < end + Tolerance && LastIndex + 1 < maxIndex && Insert(live.Count))
        {
            Append(live.Count - 1);
            RetireBefore(start);
        }

        while (SpanOf(0).Start > start - Tolerance && topRealIndex > minIndex && Insert(-1))
        {
            Move(live[0].Object!, SpanOf(1).Start - spacing - SpanOf(0).End);
            RetireAfter(end);
        }

        RetireBefore(start);
        RetireAfter(end);
    }

    private void RetireBefore(float start)
    {
        while (live.Count > 1 && SpanOf(0).End < start - spacing - (2 * Tolerance)) Retire(0);
    }

    private void RetireAfter(float end)
    {
        while (live.Count > 1 && SpanOf(live.Count - 1).Start > end + spacing + (2 * Tolerance)) Retire(live.Count - 1);
    }

    /// <summary>
    /// Adds an object for an entry, and calls <see cref="onUpdateItem"/> to fill it. Returns false when no object can be created.
    /// </summary>
    /// <param name="at">The position in <see cref="live"/>; -1 for the entry before the first one.</param>
    private bool Insert(int at)
    {
        if (GetObject(topRealIndex + at) is not { } itemObject) return false;
        if (at < 0) (topRealIndex, at) = (topRealIndex - 1, 0);
        live.Insert(at, new LoopItem { Object = itemObject });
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

        var created = customNewChildItem?.Invoke(entry) ?? (itemSeed ? GameObject.Instantiate(itemSeed!, Transform) : null);
        if (created.OrNull()?.Transform is not RectTransform itemObject) return null;
        if (itemObject.Parent != Transform) itemObject.SetParent(Transform, keepWorldPlacement: false);
        created!.SetActive(true);
        return itemObject;
    }

    private void UpdateItem(int at)
    {
        var itemObject = live[at].Object!;
        onUpdateItem?.Invoke(itemObject.GameObject, topRealIndex + at);
        for (int axis = 0; axis < 2; axis++)
            if (itemObject.Rect.Size[axis] == 0) itemObject.SetSize(axis, minSize);
    }

    private void Retire(int at)
    {
        SetInView(at, isInView: false);
        live[at].Show(false);
        hideItemList.Add(live[at].Object!);
        live.RemoveAt(at);
        if (at == 0) topRealIndex++;
    }

    private void Remove(RectTransform itemObject, int entry)
    {
        if (onDestroyChildItem is not null) onDestroyChildItem(itemObject.GameObject, entry);
        else Destroy(itemObject.GameObject);
    }

    private void SetInView(int at, bool isInView)
    {
        var item = live[at];
        if (item.IsInView == isInView) return;
        item.IsInView = isInView;
        (isInView ? onChildEnterViewPort : onChildExitViewPort)?.Invoke(item.Object!.GameObject, topRealIndex + at);
    }

    // ---- Positions along the scroll axis, from the beginning of the list to its end --------------------------

    private (float Start, float End) FindView() => GetSpan(scroll!.View.RectIn(Transform));

    private (float Start, float End) SpanOf(int at)
    {
        var itemObject = live[at].Object!;
        var position = itemObject.LocalPosition;
        return GetSpan(itemObject.Rect with { X = itemObject.Rect.X + position.X, Y = itemObject.Rect.Y + position.Y });
    }

    private (float Start, float End) GetSpan(Rect rect) => Direction > 0 ? (rect.Min[Axis], rect.Max[Axis]) : (-rect.Max[Axis], -rect.Min[Axis]);

    private void Append(int at) => Move(live[at].Object!, SpanOf(at - 1).End + spacing - SpanOf(at).Start);

    private void Move(RectTransform itemObject, float distance)
    {
        var position = itemObject.AnchoredPosition;
        position[Axis] += distance * Direction;
        itemObject.AnchoredPosition = position;
    }
}
