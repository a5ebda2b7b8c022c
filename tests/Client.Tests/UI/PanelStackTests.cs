/*
 * Tests the order, visibility and sorting orders of open panels on a bare PanelStack, with no
 * manager or scripts involved. Tests open panels through one helper, which raises a panel that is
 * already there or else builds and adds a new one. The nested panel class takes itself off the
 * stack when it is closed. xUnit creates a new instance for each test, so every stack starts
 * empty, and Dispose destroys the scene objects left behind.
 */
using Engine.UI;
using KX.Const;
using KX.Core;
using KX.Manager;

namespace Client.Tests.UI;

public sealed class PanelStackTests : IDisposable
{
    private readonly PanelStack stack = new();

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void No_sequence_of_opening_and_closing_leaves_the_top_panel_hidden()
    {
        // The fixed seed makes a failure come back at the same step.
        var random = new Random(1);
        for (int step = 0; step < 10_000; step++)
        {
            int choice = random.Next(10);
            // Choices 0 to 5 double as panel names, so repeated names also exercise raising. The
            // upper bound of Next is exclusive, hence the + 1.
            if (choice < 6) Open($"{choice}", random.Next(GameConst.UI_OPEN_DONOTHING, GameConst.UI_OPEN_HIDE + 1));
            else if (stack.Normal.Count > 0) stack.Close(stack.Normal[random.Next(stack.Normal.Count)], force: false);

            Assert.Equal(stack.Normal.Distinct(), stack.Normal);
            for (int i = 0; i < stack.Normal.Count; i++)
                Assert.True(stack.Normal[i].IsVisible || i < stack.Normal.Count - 1, $"step {step}: the top is hidden");
            int hidden = stack.Normal.Count(static panel => !panel.IsVisible);
            // Integer division rounds down: of three panels, only one may be hidden.
            Assert.True(hidden <= stack.Normal.Count / 2, $"step {step}: {hidden} of {stack.Normal.Count} are hidden");
        }

        while (stack.Top is { } top) stack.Close(top, force: false);
        Assert.Empty(stack.Normal);
    }

    [Fact]
    public void Destroyed_panel_no_longer_counts_as_open()
    {
        Open("map", GameConst.UI_OPEN_DONOTHING);
        Open("bag", GameConst.UI_OPEN_HIDE);
        // Destroys the object without closing the panel, so the stack has to notice by itself.
        EngineObject.DestroyNow(stack.Top!.GameObject);
        Assert.Equal("map", stack.Top!.Name);
        Assert.False(stack.TryRaise("bag", GameConst.UI_OPEN_DONOTHING));
    }

    [Fact]
    public void Panel_brought_to_front_stays_there_when_the_sorting_orders_are_renumbered()
    {
        var depths = new PanelDepths();
        foreach (string name in (ReadOnlySpan<string>)["map", "bag", "shop"])
        {
            Open(name, GameConst.UI_OPEN_DONOTHING);
            stack.Top!.GameObject.AddComponent<Canvas>();
        }

        var (map, bag, shop) = (Order("map"), Order("bag"), Order("shop"));
        for (int i = 0; i < 1000; i++)
        {
            depths.BringToFront(stack.FindNormal("bag"), stack.Normal);
            depths.BringToFront(stack.FindNormal("map"), stack.Normal);
            Assert.True(map() > bag() && bag() > shop(), $"after {i} times: {map()}, {bag()}, {shop()}");
            Assert.InRange(map(), GameConst.LOWEST_PANEL_DEPTH, GameConst.HIGHEST_PANEL_DEPTH);
        }

        // Returns a function instead of a number, so that each call reads the current order.
        Func<int> Order(string name) => () => stack.FindNormal(name)!.GetComponent<Canvas>()!.SortingOrder;
    }

    private void Open(string name, int openType)
    {
        if (stack.TryRaise(name, openType)) return;
        // This object's identity links the two calls below, so both must get the same one.
        var request = new object();
        stack.CloseOrHideTop(request, openType);
        var panel = new GameObject(name).AddComponent<Panel>();
        panel.Stack = stack;
        stack.Add(panel, openType);
        stack.ShowHiddenBy(request);
    }

    private sealed class Panel : UIView
    {
        public PanelStack Stack { get; set; } = null!;

        public override void OnDestroyUI(bool force)
        {
            Stack.Remove(this);
            DestroyNow(GameObject);
        }
    }
}
