/*
 * Exercises scrolling lists, endless strips and number pickers inside one scroll view, which the
 * constructor builds with its content attached to the top left corner. A test adds the component
 * to be checked, and the callbacks of the lists note in a shared dictionary which entry each
 * object was filled with. After a random action and some frames, VisibleChildren combines these
 * notes with the objects' state, and the test compares order, positions and edges with what the
 * view must show. List components are added while the content is inactive, so their settings are
 * in place when it becomes active. The random numbers have a fixed seed, and each case gets a new
 * instance, so a reported step can be reached again.
 */
using Engine.UI;
using Engine.UI.Controls;
using Engine.UI.Layout;
using KX.Utility;

namespace Client.Tests.UI;

/// <summary>Scrolling lists and number pickers. Several tests scroll, refill and resize a list at random: it must never show a gap.</summary>
public sealed class ListTests : IDisposable
{
    private const int Steps = 10_000;

    /// <summary>
    /// Adding, removing or reordering a random call changes all later actions of a case, and so the
    /// states that it covers.
    /// </summary>
    private readonly Random random = new(7);
    private readonly ScrollView scroll = MakeRect(null, 300, 400).GameObject.AddComponent<ScrollView>();
    private readonly RectTransform content;

    /// <summary>The index of the entry with which each object was last filled.</summary>
    private readonly Dictionary<GameObject, int> shown = [];

    public ListTests()
    {
        // Anchors and pivot share the upper left corner, so AnchoredPosition is the distance
        // between the corners of content and view. A positive Y has scrolled the list down.
        content = MakeRect(scroll.RectTransform, 300, 400);
        (content.AnchorMin, content.AnchorMax, content.Pivot) = (Vector2.UnitY, Vector2.UnitY, Vector2.UnitY);
        scroll.Content = content;
    }

    private Vector2 View => scroll.RectTransform.Rect.Size;

    public void Dispose() => Scenes.DestroyAll();

    /// <summary>
    /// The values follow the parameters of the test below. The last one is the number of cells in a
    /// line.
    /// </summary>
    public static TheoryData<bool, ArrangeType, StartConner, int> Grids => new()
    {
        { false, ArrangeType.Horizontal, StartConner.UpLeft, 1 },
        { false, ArrangeType.Vertical, StartConner.LowRight, 3 },
        { true, ArrangeType.Horizontal, StartConner.UpLeft, 6 },
        { true, ArrangeType.Horizontal, StartConner.LowRight, 2 },
        { true, ArrangeType.Vertical, StartConner.UpRight, 1 },
    };

    [Theory]
    [MemberData(nameof(Grids))]
    public void Scrolling_grid_shows_every_visible_entry_at_its_position(bool makesItsCells, ArrangeType along, StartConner corner, int across)
    {
        content.GameObject.SetActive(false);
        // A grid that makes its own cells needs just one as a template. The other gets 14 lines,
        // for example 42 cells with 3 across, which at 50 or 60 per line is more than the longest
        // view of 400.
        for (int i = makesItsCells ? 1 : 14 * across; i > 0; i--) MakeRect(content, 40, 40);
        LoopingGrid grid = makesItsCells ? content.GameObject.AddComponent<GridAndLoopDynamic>() : content.GameObject.AddComponent<GridAndLoop>();
        if (grid is GridAndLoopDynamic own) own.firstLoopItem = content.GetChild(0).GameObject;
        (grid.cell_x, grid.cell_y, grid.arrangeType, grid.ConstraintCount) = (50, 60, along, across);
        content.GameObject.SetActive(true);
        grid.onInitializeItem = (cell, _, entry) => shown[cell] = entry;
        // A script may set this after the list has been created.
        grid.startConner = corner;
        GameLoop.RunFrame(0.02);

        // Calculates the expected place of an entry from the same cell size, line length,
        // direction and corner.
        var cells = new CellGrid(new Vector2(50, 60), across, along, corner);
        for (int step = 0; step < Steps; step++)
        {
            Act(step, count =>
            {
                // The upper limit is exclusive: a count of 5 means the entries 0 to 4.
                grid.SetMinMaxIndex(0, count);
                grid.RefreshChildData();
            });
            // New cells are created one line per frame.
            for (int i = 0; i < (makesItsCells ? 12 : 1); i++) GameLoop.RunFrame(0.02);

            // The view is converted to the space of the content, because the positions of the
            // cells are relative to it.
            var view = scroll.View.RectIn(content);
            // ToDictionary throws on a repeated key, so two visible cells with the same entry also
            // fail the test.
            var seen = VisibleChildren().ToDictionary(cell => shown[cell.GameObject], static cell => cell.AnchoredPosition);
            for (int entry = 0; entry < grid.maxIndex; entry++)
            {
                var place = cells.PositionOf(entry);
                // An entry must be shown if its position lies in the view. Cells beyond the view
                // are neither required nor forbidden.
                if (view.Contains(place)) Assert.True(seen.TryGetValue(entry, out var at) && at == place, $"step {step}: {entry} of {grid.maxIndex} is not at {place}");
            }

            // After a fill with 0 entries the range is empty, so no cell may be visible at all.
            Assert.All(seen.Keys, entry => Assert.InRange(entry, 0, grid.maxIndex - 1));
        }

        grid.SetMinMaxIndex(0, 100);
        // The random steps may have left the content anywhere, so after the reset at least one
        // cell must have its centre in the view again.
        grid.ResetPosition();
        for (int i = 0; i < 90; i++) GameLoop.RunFrame(0.02);
        Assert.Contains(VisibleChildren(), cell => scroll.View.Rect.Contains(cell.RectIn(scroll.View).Center));
    }

    [Fact]
    public void Endless_grid_fills_cells_with_negative_indices_even_while_its_scroll_view_has_scale_zero()
    {
        // With another movement type the scroll view could pull the content back from the position
        // set below.
        scroll.MovementType = MovementType.Unrestricted;
        content.GameObject.SetActive(false);
        for (int i = 0; i < 12; i++) MakeRect(content, 100, 50);
        var grid = content.GameObject.AddComponent<GridAndLoop>();
        (grid.cell_y, grid.isLoopMode) = (50, true);
        content.GameObject.SetActive(true);
        // At scale zero sizes in world space collapse to nothing, so the visible range must come
        // from local sizes.
        scroll.Transform.LocalScale = Vector3.Zero;
        content.AnchoredPosition = new Vector2(0, -1000);
        GameLoop.RunFrame(0.02);
        grid.onInitializeItem = (cell, _, entry) => shown[cell] = entry;
        grid.RefreshChildData();
        // Cells are 50 high, so a position of -1000 puts entry -1000 / 50 = -20 at the top, and a
        // view of 400 holds 8 entries, -20 to -13. The other 4 of the 12 cells may lie on either
        // side and are filtered out.
        Assert.Equal(Enumerable.Range(-20, 8), VisibleChildren().Select(cell => shown[cell.GameObject]).Order().Where(static entry => entry is >= -20 and < -12));
    }

    [Theory]
    [InlineData(GridAndLoopAdapt.StartCorner.Top)]
    [InlineData(GridAndLoopAdapt.StartCorner.Right)]
    public void List_with_entries_of_different_sizes_never_shows_a_gap(GridAndLoopAdapt.StartCorner corner)
    {
        // Entries run downwards from the top or leftwards from the right, so in both cases the
        // coordinate on the axis falls as the index rises.
        int axis = corner == GridAndLoopAdapt.StartCorner.Top ? 1 : 0, direction = -1;
        var list = AddListOfDifferentSizes(corner);
        int most = 0;
        for (int step = 0; step < Steps; step++)
        {
            Act(step, count =>
            {
                list.SetWrapLimit(0, count);
                // For a count of 0 Next returns 0, so jumping is tried on an empty list as well.
                if (random.Next(2) == 0) list.LocationToRealIndexOnTop(random.Next(count));
                else list.CheckWrapContent();
            });
            GameLoop.RunFrame(0.02);
            most = Math.Max(most, list.childCount);
            // The checks below need a first and a last row.
            if (list.maxIndex == 0) continue;

            var view = scroll.View.RectIn(content);
            // Multiplying by -1 turns the ascending sort into the order of the list, beginning
            // with the highest coordinate.
            var rows = VisibleChildren().OrderBy(row => row.RectIn(content).Center[axis] * direction).ToArray();
            for (int i = 1; i < rows.Length; i++)
            {
                Assert.Equal(shown[rows[i - 1].GameObject] + 1, shown[rows[i].GameObject]);
                // The larger of the two lower edges minus the smaller of the two upper edges is
                // the distance between the rows. For rows from 0 to -30 and from -34 to -64 it is
                // -30 - -34 = 4, the spacing. Rows that overlap would give a negative number.
                Assert.Equal(4, MathF.Max(rows[i - 1].RectIn(content).Min[axis], rows[i].RectIn(content).Min[axis]) - MathF.Min(rows[i - 1].RectIn(content).Max[axis], rows[i].RectIn(content).Max[axis]), 0.1f);
            }

            // A list that is longer than the view fills it; a shorter one is aligned to its beginning.
            var (first, last) = (rows[0].RectIn(content), rows[^1].RectIn(content));
            // All entries have a row, so the list may be shorter than the view and end before its
            // edge.
            bool isWhole = rows.Length == list.maxIndex;
            Assert.True(first.Max[axis] >= view.Max[axis] - 0.1f, $"step {step}: a gap at the beginning");
            Assert.True(last.Min[axis] <= view.Min[axis] + 0.1f || (isWhole && first.Max[axis] <= view.Max[axis] + 0.1f), $"step {step}: a gap at the end");
        }

        // There can be 299 entries, so a small number of children proves that rows are reused.
        Assert.InRange(most, 1, 16);
    }

    [Theory]
    [InlineData(GridAndLoopAdapt.StartCorner.Top)]
    [InlineData(GridAndLoopAdapt.StartCorner.Right)]
    public void Clearing_a_cloned_list_also_removes_its_cloned_rows(GridAndLoopAdapt.StartCorner corner)
    {
        var list = AddListOfDifferentSizes(corner);
        list.SetWrapLimit(0, 100);
        list.CheckWrapContent();
        GameLoop.RunFrame(0.02);
        Assert.NotEmpty(VisibleChildren());

        // The clone brings along rows that were made by the first list. The copied component must
        // recognise them as its own to remove them.
        var copy = GameObject.Instantiate(scroll).Content!;
        copy.GetComponent<GridAndLoopAdapt>()!.ClearChild();
        // Lets a removal that is carried out at the end of a frame take effect.
        GameLoop.RunFrame(0.02);
        Assert.Equal("seed", copy.GetChild(0).GameObject.Name);
        // What may remain is the template, named "seed" by the list, and the rows that the copy
        // itself counts. A forgotten row would raise the number of children.
        Assert.Equal(1 + copy.GetComponent<GridAndLoopAdapt>()!.childCount, copy.ChildCount);
    }

    [Fact]
    public void Refreshing_a_list_that_has_become_shorter_than_its_scroll_position_shows_the_remaining_entries()
    {
        var list = AddListOfDifferentSizes(GridAndLoopAdapt.StartCorner.Top);
        list.SetWrapLimit(0, 100);
        // Entry 50 lies far beyond the later limit of 3, so the refresh has to bring the position
        // back. The three remaining rows take 30 + 67 + 54 and two gaps of 4, 159 in all, and fit
        // into the view of 400 together.
        list.LocationToRealIndexOnTop(50);
        list.SetWrapLimit(0, 3);
        list.RefreshChildData();
        GameLoop.RunFrame(0.02);
        Assert.Equal([0, 1, 2], VisibleChildren().Select(row => shown[row.GameObject]).Order());
    }

    private GridAndLoopAdapt AddListOfDifferentSizes(GridAndLoopAdapt.StartCorner corner)
    {
        (scroll.Horizontal, scroll.Vertical) = (corner == GridAndLoopAdapt.StartCorner.Right, corner == GridAndLoopAdapt.StartCorner.Top);
        content.GameObject.SetActive(false);
        MakeRect(content, 40, 40);
        var list = content.GameObject.AddComponent<GridAndLoopAdapt>();
        (list.startCorner, list.spacing) = (corner, 4);
        content.GameObject.SetActive(true);
        // The size depends on the entry alone, so a row that is filled again with the same entry
        // doesn't change. It ranges from 30 to 79: entry 1 gets 30 + 37 = 67, and entry 2 gets 30
        // + 74 % 50 = 54.
        list.onUpdateItem = (thing, entry) =>
        {
            Assert.InRange(entry, list.minIndex, list.maxIndex - 1);
            shown[thing] = entry;
            ((RectTransform)thing.Transform).SizeDelta = new Vector2(30 + (entry * 37 % 50));
        };
        return list;
    }

    [Theory]
    [InlineData(typeof(GridAndLoop))]
    [InlineData(typeof(GridAndLoopDynamic))]
    [InlineData(typeof(GridAndLoopAdapt))]
    public void Scrolling_list_shows_its_current_entries_without_gaps_even_if_callbacks_change_them(Type kind)
    {
        // The version rises with each request for new contents, and Fill notes it for the row. A
        // visible row with an older version was therefore not refreshed.
        int version = 0, count = 0;
        // An emptied list must stay empty until it is shown or jumps again, even though count is
        // unchanged. The second flag stops callbacks from acting, both inside another callback and
        // while the list settles.
        bool isEmptied = false, isInCallback = false;
        var versions = new Dictionary<GameObject, int>();
        scroll.MovementType = MovementType.Clamped;
        content.GameObject.SetActive(false);
        for (int i = kind == typeof(GridAndLoop) ? 14 : 1; i > 0; i--) MakeRect(content, 300, 40);
        var list = content.GameObject.AddComponent(kind);
        if (list is GridAndLoopDynamic own) own.firstLoopItem = content.GetChild(0).GameObject;
        if (list is LoopingGrid cells)
        {
            (cells.cell_x, cells.cell_y, cells.ConstraintCount) = (300, 50, 1);
            cells.onInitializeItem = (cell, _, entry) => Fill(cell, entry);
        }

        if (list is GridAndLoopAdapt rows)
        {
            rows.onUpdateItem = Fill;
            rows.onRefreshComplete = ActSometimes;
            // Rows that enter or leave the view share one handler, so the list may be changed in
            // the middle of its own update.
            rows.onChildEnterViewPort = rows.onChildExitViewPort = (_, _) => ActSometimes();
        }

        for (int step = 0; step < 3000; step++)
        {
            // This is the local function below, not the method of the class with the same name.
            Act();
            GameLoop.RunFrame(0.02);
            // From now on callbacks request nothing more, while new cells are created one line per frame.
            isInCallback = true;
            for (int i = 0; i < 12; i++) GameLoop.RunFrame(0.02);
            isInCallback = false;
            // An inactive list has no duty to be up to date. It is checked again in a later step,
            // after it has been reactivated.
            if (!content.GameObject.ActiveInHierarchy) continue;

            var view = scroll.View.RectIn(content);
            var seen = VisibleChildren().OrderByDescending(row => row.RectIn(content).Center.Y).ToArray();
            int[] entries = [.. seen.Select(row => shown[row.GameObject])];
            string state = $"step {step}: {string.Join(' ', entries)} of {count}";
            Assert.True(entries.Length > 0 || count == 0 || isEmptied, state);
            if (count == 0 || isEmptied)
            {
                Assert.True(entries.Length == 0, state);
                continue;
            }

            // The entries must follow one another without a jump or a repetition, and stay between
            // 0 and count - 1.
            Assert.True(entries.SequenceEqual(Enumerable.Range(entries[0], entries.Length)) && entries[0] >= 0 && entries[^1] < count, state);
            Assert.All(seen, row => Assert.Equal(version, versions[row.GameObject]));
            // Y is the lower edge of a rectangle and YMax the upper one, so each row must end
            // before the next one below it begins.
            for (int i = 1; i < seen.Length; i++) Assert.True(seen[i - 1].RectIn(content).Y >= seen[i].RectIn(content).YMax - 0.1f, $"{state}, {entries[i]} lies over the one before");
            // A gap is allowed where the list itself begins. Elsewhere 11 is tolerated, because a
            // row of 40 in a cell of 50 leaves 10 empty.
            Assert.True(entries[0] == 0 || seen[0].RectIn(content).YMax >= view.YMax - 11, $"{state}: a gap at the top");
            Assert.True(entries[^1] == count - 1 || seen[^1].RectIn(content).Y <= view.Y + 11, $"{state}: a gap at the bottom");
        }

        void Fill(GameObject row, int entry)
        {
            (shown[row], versions[row]) = (entry, version);
            if (list is GridAndLoopAdapt) ((RectTransform)row.Transform).SizeDelta = new Vector2(300, 30 + (entry * 37 % 50));
            // This comes last, because the action may fill the same row again. Notes written after
            // it would replace the newer entry and version with old ones.
            ActSometimes();
        }

        void ActSometimes()
        {
            // About one callback in 60 acts. The flag is tested first, so a blocked callback
            // doesn't use up a random number.
            if (isInCallback || random.Next(60) > 0) return;
            isInCallback = true;
            Act();
            isInCallback = false;
        }

        void Act()
        {
            // Numbers whose condition isn't met fall through to the default, for example 7 with an
            // empty list, and set a random velocity instead.
            int choice = random.Next(10);
            switch (choice)
            {
                case 0 or 1 or 2: Show(random.Next(6) == 0 ? 0 : random.Next(1, 100)); break;
                // Asks for the same number of entries again. The version still rises, so the rows
                // must be refilled although their indices stay valid.
                case 3: Show(count); break;
                case 4 when list is not GridAndLoop:
                    isEmptied = true;
                    if (list is LoopingGrid grid) grid.ClearChild();
                    else ((GridAndLoopAdapt)list).ClearChild();
                    break;
                case 5: content.GameObject.SetActive(!content.GameObject.ActiveSelf); break;
                case 6: scroll.GameObject.SetActive(!scroll.GameObject.ActiveSelf); break;
                case 7 when list is GridAndLoopDynamic jumping && count > 0:
                    // The version must rise before the jump, as the rows are filled during the
                    // call.
                    version++;
                    isEmptied = false;
                    // This method counts entries from 1, whereas LocationToRealIndexOnTop below
                    // counts from 0. Next excludes its upper bound, hence count + 1 here and count
                    // there.
                    jumping.WrapChildPosWithRealIndex(random.Next(1, count + 1));
                    break;
                case 7 when list is GridAndLoopAdapt jumping && count > 0:
                    version++;
                    isEmptied = false;
                    jumping.LocationToRealIndexOnTop(random.Next(count));
                    break;
                case 8 when list is GridAndLoopAdapt aligned:
                    if (random.Next(2) == 0) aligned.SetContentToCurTop();
                    else aligned.SetContentToCurTrail();
                    break;
                default: scroll.Velocity = new Vector2(0, random.Next(-3000, 3000)); break;
            }
        }

        // The expected state is set before the list is touched, because refreshing calls Fill,
        // which reads the version.
        void Show(int entries)
        {
            (count, isEmptied, version) = (entries, false, version + 1);
            if (list is LoopingGrid grid)
            {
                grid.SetMinMaxIndex(0, entries);
                grid.RefreshChildData();
            }
            else
            {
                var rows = (GridAndLoopAdapt)list;
                rows.SetWrapLimit(0, entries);
                rows.RefreshChildData();
                // A callback during the refresh may have cleared the list. The next call fills it
                // again, so the flag has to be taken back first.
                isEmptied = false;
                rows.CheckWrapContent();
            }
        }
    }

    [Fact]
    public void Items_of_an_endless_scroll_view_stay_in_order_and_can_be_centred()
    {
        content.GameObject.AddComponent<HorizontalLayoutGroup>().Spacing = 5;
        content.GameObject.AddComponent<SizeFitter>().Horizontal = SizeFit.Preferred;
        var strip = scroll.GameObject.AddComponent<UILoopHorizontalScroll>();
        (strip.Content, strip.MovementType, strip.Vertical, scroll.Enabled) = (content, MovementType.Unrestricted, false, false);
        for (int i = 0; i < 5; i++)
        {
            // The items are 70 to 110 wide. With a gap of 5 after each, one round takes 450 + 25 =
            // 475, more than the view of 300.
            var item = MakeRect(content, 0, 40);
            (item.GameObject.Name, item.GameObject.AddComponent<LayoutElement>().PreferredWidth) = ($"{i}", 70 + (i * 10));
            // Templates are often inactive children of the content.
            var template = GameObject.Instantiate(item.GameObject, content);
            template.SetActive(false);
            strip.AddItemTemplate(template);
        }

        // The layout has to run before Init, so that the items have their widths.
        GameLoop.RunFrame(0.02);
        strip.Init();
        for (int step = 0; step < 2000; step++)
        {
            // The drift of 60 to one side and later to the other takes the strip many rounds both
            // ways, while the random part also reverses it for single steps.
            content.AnchoredPosition += new Vector2(random.Next(-250, 250) + (step < 1000 ? 60 : -60), 0);
            GameLoop.RunFrame(0.02);
            var (view, all) = (strip.View.Rect, content.RectIn(strip.View));
            Assert.True(all.X <= view.X && all.XMax >= view.XMax, $"step {step}: a gap");
            // Neighbours must count on, and 4 is followed by 0.
            for (int i = 1; i < content.ChildCount; i++) Assert.Equal((NumberOf(i - 1) + 1) % 5, NumberOf(i));
            // The upper limit fails a strip that keeps adding items without removing those out of
            // view.
            Assert.InRange(content.ChildCount, 5, 24);
        }

        // Items that are added before the chosen one don't push it past the centre.
        var chosen = (RectTransform)content.GetChild(0);
        strip.GameObject.AddComponent<CenterOnChild>().CenterOn(chosen, quick: false);
        for (int i = 0; i < 200; i++) GameLoop.RunFrame(0.02);
        Assert.Equal(strip.View.Rect.Center.X, chosen.RectIn(strip.View).Center.X, 0.1f);

        // Reads just the first character, which is enough for the names 0 to 4 and ignores
        // anything that cloning appends.
        int NumberOf(int item) => content.GetChild(item).GameObject.Name[0] - '0';
    }

    [Fact]
    public void Child_can_be_centred_before_its_scroll_view_was_first_active()
    {
        scroll.GameObject.SetActive(false);
        var item = MakeRect(content, 50, 50);
        item.AnchoredPosition = new Vector2(70, 30);
        // No frame runs before the check, so a quick centring must place the content within this
        // call, even in an inactive scroll view.
        scroll.GameObject.AddComponent<CenterOnChild>().CenterOn(item, quick: true);
        Assert.Equal(scroll.View.Rect.Center, item.RectIn(scroll.View).Center);
    }

    [Fact]
    public void Centring_a_child_stops_the_wheel_and_finishes_at_the_end_of_the_list()
    {
        // The content is 1000 high and children are placed from its centre, so the first one
        // reaches 475 + 25 = 500, the upper edge. Centring it would need scrolling past the
        // beginning. The movement must stop there and still report that it finished.
        for (int i = 0; i < 5; i++) MakeRect(content, 50, 50).AnchoredPosition = new Vector2(0, 475 - (50 * i));
        content.SizeDelta = new Vector2(50, 1000);
        var centre = scroll.GameObject.AddComponent<CenterOnChild>();
        var finished = new List<GameObject>();
        centre.onCenterFinshed = finished.Add;
        // Gives the scroll view a wheel movement away from the beginning, which would work against
        // the centring if it went on.
        scroll.OnScroll(new Engine.UI.Events.PointerEvent { ScrollDelta = new Vector2(0, -3) });
        centre.OnScroll(new Engine.UI.Events.PointerEvent());
        centre.CenterOn(content.GetChild(0), quick: false);
        for (int i = 0; i < 100; i++) GameLoop.RunFrame(0.02);
        // The callback must come exactly once, although frames continue after the end is reached.
        Assert.Equal([content.GetChild(0).GameObject], finished);
        Assert.Equal(1, scroll.NormalizedPosition.Y, 0.001f);
    }

    [Fact]
    public void Components_without_a_scroll_view_report_that_once()
    {
        var problems = new List<string>();
        void Hear(LogEntry entry) => problems.Add(entry.Message);
        Log.Written += Hear;
        var item = MakeRect(MakeRect(null, 100, 100), 10, 10);
        item.GameObject.AddComponent<ScrollRestrictor>().SetTop();
        item.GameObject.AddComponent<CenterOnChild>().OnEndDrag(new Engine.UI.Events.PointerEvent());
        item.GameObject.GetComponent<CenterOnChild>()!.CenterOn(item, quick: false);
        for (int i = 0; i < 5; i++) GameLoop.RunFrame(0.02);
        // The handler is removed before the assertions, so a failure can't leave it attached for
        // other tests.
        Log.Written -= Hear;
        // One message from each of the two components, however many calls and frames follow.
        Assert.Equal(2, problems.Count);
        Assert.All(problems, static problem => Assert.Contains("ScrollView", problem));
    }

    [Fact]
    public void Scrolling_a_number_picker_selects_the_next_number_and_wraps_around()
    {
        var drum = scroll.RectTransform.GameObject.AddComponent<UIScrollSelect>();
        content.GameObject.AddComponent<VerticalLayoutGroup>();
        (drum.contentRect, drum.targetRect, drum.itemText, drum.itemNum) = (content, MakeRect(scroll.RectTransform, 10, 10), MakeRect(content, 50, 40).GameObject.AddComponent<Label>(), 5);
        // The arguments are the minimum, maximum, value and step. A value of 12 is above the range
        // and becomes 9.
        drum.SetRange(0, 9, 12, 1);
        Assert.Equal(9, drum.GetCurrentValue());
        Turn(1);
        Turn(1);
        Assert.Equal(1, drum.GetCurrentValue());
        // Two notches lead from 9 over 0 to 1, and the selected number stands in the middle of the
        // five labels.
        Assert.Equal("9 0 1 2 3", Read());
        // 19 isn't a multiple of the step and becomes 20. The range has three numbers, so only
        // three of the five possible labels appear.
        drum.SetRange(10, 30, 19, 10);
        Assert.Equal((20, "10 20 30"), (drum.GetCurrentValue(), Read()));
        // Five steps back from 20 are 10, 30, 20, 10, 30.
        drum.Turn(-5);
        Assert.Equal(30, drum.GetCurrentValue());

        // The copy already contains the labels of the original. Its new range must not leave any
        // of them behind.
        var copy = GameObject.Instantiate(drum);
        copy.SetRange(1, 3, 2, 1);
        Assert.Equal("1 2 3", Read(copy));

        // The maximum is below the minimum, so there is no number to choose. The value is then 0,
        // and turning must do nothing.
        drum.SetRange(5, 4, 5, 1);
        Turn(-1);
        Assert.Equal((0, ""), (drum.GetCurrentValue(), Read()));

        // The wheel reports the opposite sign, so a positive number of notches moves on to higher
        // numbers.
        void Turn(int notches) => drum.OnScroll(new Engine.UI.Events.PointerEvent { ScrollDelta = new Vector2(0, -notches) });

        string Read(UIScrollSelect? of = null)
        {
            var labels = new List<Label>();
            (of ?? drum).GetComponentsInChildren(labels);
            return string.Join(' ', labels.Select(static label => label.Text));
        }
    }

    [Fact]
    public void A_number_picker_shrinks_the_numbers_beside_its_marker_even_if_a_layout_sets_its_size_after_its_range()
    {
        // The height is still 0 when the range is set. The scale of the labels has to be worked
        // out again once the layout gives the picker its 200.
        var drum = MakeRect(scroll.RectTransform, 0, 0);
        var column = MakeRect(drum, 50, 200);
        column.GameObject.AddComponent<VerticalLayoutGroup>().ChildAlignment = Alignment.MiddleCenter;
        var picker = drum.GameObject.AddComponent<UIScrollSelect>();
        (picker.contentRect, picker.targetRect, picker.itemText, picker.itemNum) = (column, MakeRect(drum, 10, 10), MakeRect(column, 50, 0).GameObject.AddComponent<Label>(), 3);
        picker.curve_scale = AnimationCurve.Linear(0, 0, 1, 1);
        picker.SetRange(1, 3, 2, 1);
        drum.SizeDelta = new Vector2(50, 200);
        for (int i = 0; i < 3; i++) GameLoop.RunFrame(0.02);
        var labels = new List<Label>();
        picker.GetComponentsInChildren(labels);
        // The middle label lies at the marker and keeps its full size. Its neighbours are equally
        // far away and must shrink by the same amount.
        Assert.Equal(1, labels[1].Transform.LocalScale.X, 0.01f);
        Assert.InRange(labels[0].Transform.LocalScale.X, 0.5f, 0.95f);
        Assert.Equal(labels[0].Transform.LocalScale.X, labels[2].Transform.LocalScale.X, 0.01f);
    }

    /// <summary>
    /// A place goes to the nearest multiple of 100: 139 returns to cell 1, and 151 moves on to cell
    /// 2. 5000 is far beyond the end and stops at cell 7.
    /// </summary>
    [Theory]
    [InlineData(0, 0)]
    [InlineData(139, 1)]
    [InlineData(151, 2)]
    [InlineData(5000, 7)]
    public void Annular_scroll_view_snaps_to_whole_cells(float place, int cell)
    {
        // Both scroll views use the same content, so the first is switched off to leave the
        // movement to the other.
        scroll.Enabled = false;
        var column = scroll.GameObject.AddComponent<AnnularScroll>();
        (column.Content, column.MovementType, column.Horizontal) = (content, MovementType.Unrestricted, false);
        for (int i = 0; i < 12; i++) MakeRect(content, 50, 100);
        column.SetPositionDirectly(new Vector2(0, place));
        column.RecalEndPos();
        for (int i = 0; i < 60; i++) GameLoop.RunFrame(0.02);
        Assert.Equal(cell * 100, content.AnchoredPosition.Y);
    }

    private void Act(int step, Action<int> fill)
    {
        // Next(1) can only return 0, so step 0 fills the list before anything else happens to it.
        // Later steps choose among ten numbers, of which 4 to 9 all mean a small shift.
        switch (random.Next(step == 0 ? 1 : 10))
        {
            case 0: fill(random.Next(12) == 0 ? 0 : random.Next(1, 300)); break;
            case 1: scroll.RectTransform.SizeDelta = new Vector2(random.Next(200, 400), random.Next(200, 400)); break;
            case 2: scroll.NormalizedPosition = new Vector2(random.NextSingle(), random.NextSingle()); break;
            case 3: scroll.Velocity = new Vector2(random.Next(-9000, 9000), random.Next(-9000, 9000)); break;
            // The factor of 0 or 1 removes movement along an axis on which the view doesn't
            // scroll.
            default: content.AnchoredPosition += new Vector2(random.Next(-90, 90), random.Next(-90, 90)) * new Vector2(scroll.Horizontal ? 1 : 0, scroll.Vertical ? 1 : 0); break;
        }
    }

    /// <summary>
    /// A child counts if it is active, has its full scale and was filled at least once. This leaves
    /// out hidden rows and a template that no callback has reported.
    /// </summary>
    private IEnumerable<RectTransform> VisibleChildren()
    {
        for (int i = 0; i < content.ChildCount; i++)
            if (content.GetChild(i) is RectTransform { GameObject.ActiveSelf: true } child && child.LocalScale == Vector3.One && shown.ContainsKey(child.GameObject)) yield return child;
    }

    private static RectTransform MakeRect(RectTransform? parent, float width, float height)
    {
        var rect = (RectTransform)new GameObject("rect", typeof(RectTransform)).Transform;
        // The parent is set without converting the placement, so the rectangle keeps its local
        // values whatever scale or position the parent has.
        rect.SetParent(parent, keepWorldPlacement: false);
        rect.SizeDelta = new Vector2(width, height);
        return rect;
    }
}
