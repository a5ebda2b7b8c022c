/*
 * Checks when the engine calls a component's hooks, and in which order, by taking real game
 * objects through activation, frames and destruction. Recorder components add entries such as "a
 * enable" to the static list calls, and a test compares what Taken returns, which also empties the
 * list for the next comparison. The constructor empties the list and Dispose destroys the scene's
 * objects, so that nothing carries over: xUnit creates a new instance for each test case and runs
 * the cases of a class one after another.
 */
namespace Engine.Tests.Objects;

public sealed class LifeCycleTests : IDisposable
{
    private static readonly List<string> calls = [];

    public LifeCycleTests() => calls.Clear();

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void Lifecycle_hooks_run_in_order_from_activation_to_destruction()
    {
        // The frame of 0.02 must give exactly one fixed step and the later ones of 0.001 none, so
        // time left over from earlier tests must not count.
        GameLoop.ForgetPassedTime();
        var parent = new GameObject("parent");
        parent.SetActive(false);
        // The object is inactive, so no hook runs yet, not even OnAdded, and the marks are set in
        // time for the first one.
        var first = parent.AddComponent<Recorder>();
        var second = parent.AddComponent<Recorder>();
        first.Mark = "a";
        second.Mark = "b";
        Assert.Empty(calls);

        parent.SetActive(true);
        Assert.Equal(["a added", "a enable", "b added", "b enable"], Taken());

        GameLoop.RunFrame(0.02);
        Assert.Equal(["a first", "b first", "a fixed", "b fixed", "a frame", "b frame", "a late", "b late"], Taken());

        first.Enabled = false;
        GameLoop.RunFrame(0.001);
        Assert.Equal(["a disable", "b frame", "b late"], Taken());

        // Destroy waits for the frame: the object still exists afterwards, and b gets one more
        // frame before the hooks of destruction. Since a is already disabled, only b reports a
        // disable.
        EngineObject.Destroy(parent);
        Assert.True(parent != null);
        GameLoop.RunFrame(0.001);
        Assert.Equal(["b frame", "b late", "b disable", "a destroy", "b destroy"], Taken());
        // A destroyed object equals null by its own operator while the reference remains. OrNull
        // turns it into a real null, which "is" tests.
        Assert.True(parent == null && second == null && second.OrNull() is null);
    }

    [Fact]
    public void An_exception_in_a_hook_affects_neither_other_components_nor_the_next_frame()
    {
        var thing = new GameObject();
        // Added first, so that its exception comes before the Recorder's turn.
        thing.AddComponent<Failing>();
        thing.AddComponent<Recorder>();
        thing.Name = "c";
        GameLoop.RunFrame(0.001);
        GameLoop.RunFrame(0.001);
        Assert.Equal(2, Taken().Count(call => call == "c frame"));
    }

    [Fact]
    public void Frame_hooks_run_from_the_oldest_component_to_the_newest_even_after_some_were_disabled()
    {
        var random = new Random(4);
        Recorder[] all = [.. Enumerable.Range(0, 100).Select(i => new GameObject().AddComponent<Recorder>())];
        for (int i = 0; i < all.Length; i++) all[i].Name = $"{i}";
        GameLoop.RunFrame(0.001);
        foreach (int share in (int[])[50, 95, 30, 100, 0, 60])
        {
            // Next gives 0 to 99, so the share is the percentage disabled: 0 enables all, 100
            // disables all and 95 leaves about five.
            foreach (var one in all) one.Enabled = random.Next(100) >= share;
            Taken();
            GameLoop.RunFrame(0.001);
            Assert.Equal(all.Where(one => one.Enabled).Select(one => $"{one.Name} frame"), Taken().Where(call => call.EndsWith("frame", StringComparison.Ordinal)));
        }
    }

    [Fact]
    public void An_inactive_parent_deactivates_a_new_child_immediately()
    {
        var off = new GameObject("off");
        off.SetActive(false);
        var child = new GameObject("child");
        child.AddComponent<Recorder>().Name = "x";
        Taken();

        // The child's own active state stays on, so the parent alone decides. The hooks run within
        // SetParent, without a frame.
        child.Transform.SetParent(off.Transform);
        Assert.Equal(["x disable"], Taken());
        child.Transform.SetParent(null);
        Assert.Equal(["x enable"], Taken());
    }

    [Fact]
    public void All_children_are_notified_of_activation_even_if_hooks_reorder_them()
    {
        var parent = new GameObject("parent");
        foreach (string name in new[] { "1", "2", "3" })
        {
            var child = new GameObject(name);
            child.Transform.SetParent(parent.Transform);
            child.AddComponent<Recorder>().Name = name;
            // Added after SetParent, as its OnEnable runs at once and needs a parent.
            child.AddComponent<ToTheEnd>();
        }

        parent.SetActive(false);
        Taken();
        // With a plain loop by index, 1 would move to the end (2, 3, 1), then 3 would be called at
        // index 1 and met again at index 2, and 2 would be left out.
        parent.SetActive(true);
        Assert.Equal(3, Taken().Count(call => call.EndsWith("enable", StringComparison.Ordinal)));
        parent.SetActive(false);
        Assert.Equal(3, Taken().Count(call => call.EndsWith("disable", StringComparison.Ordinal)));
    }

    [Fact]
    public void Objects_that_a_destruction_hook_moves_out_of_the_tree_or_adds_to_it_are_also_destroyed()
    {
        var parent = new GameObject("parent");
        var child = new GameObject("child");
        child.Transform.SetParent(parent.Transform);
        child.AddComponent<Recorder>().Name = "child";
        parent.AddComponent<Restless>().Child = child;
        Taken();

        EngineObject.DestroyNow(parent);
        // The new object reports an enable because it gets its Recorder as an active root, before
        // it joins the tree being destroyed. The child is destroyed although it has already left
        // that tree.
        Assert.Equal(["child disable", "late added", "late enable", "late disable", "child destroy", "late destroy"], Taken());
        Assert.True(child == null);
        Assert.Empty(Scenes.Active.Roots);
        GameLoop.RunFrame(0.02);
        Assert.Empty(Taken());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void OnDestroy_runs_once_for_components_that_destroy_each_other(bool withObject)
    {
        var thing = new GameObject();
        Partner[] pair = [thing.AddComponent<Partner>(), thing.AddComponent<Partner>()];
        (pair[0].Other, pair[1].Other) = (pair[1], pair[0]);

        EngineObject.DestroyNow(withObject ? thing : pair[1]);
        Assert.Equal(["destroy", "destroy", "release", "release"], Taken().Order());
        Assert.All(pair, static one => Assert.True(one.IsDestroyed));
    }

    [Fact]
    public void A_component_is_released_once_if_its_OnDestroy_destroys_the_whole_object()
    {
        var thing = new GameObject();
        var component = thing.AddComponent<Partner>();
        component.Other = thing;
        // OnDestroy destroys the owner of the component, so destruction reaches the component
        // again while its own is still under way.
        EngineObject.DestroyNow(component);
        Assert.Equal(["destroy", "release"], Taken());
        Assert.True(thing == null);
    }

    [Fact]
    public void An_attempt_to_destroy_only_a_transform_is_refused_and_the_frame_continues()
    {
        var thing = new GameObject();
        EngineObject.Destroy(thing.Transform);
        // Destroy only queues the request, so the refusal falls into this frame. The second frame
        // shows that the loop still runs.
        GameLoop.RunFrame(0.02);
        GameLoop.RunFrame(0.02);
        Assert.True(thing);
    }

    private static string[] Taken()
    {
        // Copied before the list is emptied, since the caller compares the entries afterwards.
        string[] taken = [.. calls];
        calls.Clear();
        return taken;
    }

    private sealed class Recorder : Behaviour
    {
        /// <summary>Distinguishes components on the same object.</summary>
        public string? Mark;

        /// <summary>
        /// Evaluated at each call, so a name set after AddComponent counts from then on.
        /// </summary>
        private string Who => Mark ?? Name;

        protected internal override void OnAdded() => calls.Add($"{Who} added");
        protected internal override void OnEnable() => calls.Add($"{Who} enable");
        protected internal override void OnFirstFrame() => calls.Add($"{Who} first");
        protected internal override void OnFixedStep() => calls.Add($"{Who} fixed");
        protected internal override void OnFrame() => calls.Add($"{Who} frame");
        protected internal override void OnLateFrame() => calls.Add($"{Who} late");
        protected internal override void OnDisable() => calls.Add($"{Who} disable");
        protected internal override void OnDestroy() => calls.Add($"{Who} destroy");
    }

    private sealed class ToTheEnd : Behaviour
    {
        protected internal override void OnEnable() => Transform.SiblingIndex = Transform.Parent!.ChildCount - 1;
        protected internal override void OnDisable() => Transform.SiblingIndex = Transform.Parent!.ChildCount - 1;
    }

    /// <summary>A component that, when destroyed, moves a child out of the tree and creates another child.</summary>
    private sealed class Restless : Behaviour
    {
        public GameObject? Child;

        protected internal override void OnDestroy()
        {
            Child!.Transform.SetParent(null);
            var late = new GameObject("late");
            late.AddComponent<Recorder>();
            late.Transform.SetParent(Transform);
        }
    }

    private sealed class Partner : Behaviour
    {
        public EngineObject? Other;

        protected internal override void OnDestroy()
        {
            // Logged before DestroyNow, so that the count grows with each nested call and can
            // reach the limit.
            calls.Add("destroy");
            // Limited, so that a failure doesn't overflow the stack.
            if (calls.Count < 10) DestroyNow(Other);
        }

        protected override void Release() => calls.Add("release");
    }

    private sealed class Failing : Behaviour
    {
        protected internal override void OnFrame() => throw new InvalidOperationException("on purpose");
    }
}
