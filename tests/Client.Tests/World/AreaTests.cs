/*
 * Walks one listener along the x axis and compares the notifications it gets, in order, with an
 * expected list. A test builds layer 7 from a Lua table and registers callbacks for entering,
 * leaving, changing and being unregistered; moves are noticed when a frame runs. Changes are
 * written new/old, with 0 for no area, and are expected only in a layer that isn't additive.
 */
using KX.Core;
using KX.Manager;
using Scripting;

namespace Client.Tests.World;

/// <summary>
/// Tests with one layer of areas: two overlapping circles with a radius of 5 m, area 1 around x = 0 and area 2 around x = 6. Area 3 has an
/// unknown shape, area 4 is a square.
/// </summary>
public sealed class AreaTests : IDisposable
{
    private readonly LuaState lua = new();
    private readonly AreaManager areas;
    private readonly Transform walker = new GameObject("walker").Transform;
    private readonly List<string> heard = [];

    public AreaTests()
    {
        Facade.instance = new Facade();
        areas = new GameObject("areas").AddComponent<AreaManager>();
    }

    public void Dispose()
    {
        lua.Dispose();
        Scenes.DestroyAll();
        Facade.End();
    }

    [Theory]
    [InlineData(false, "+1 1/0 -1 +2 2/1 -2 0/2 +4 4/0 -4 0/4")]
    [InlineData(true, "+1 +2 -1 -2 +4 -4")]
    public void A_listener_is_notified_once_of_each_area_that_it_enters_or_leaves(bool additive, string expected)
    {
        // The walker is registered before layer 7 exists, so its registration has to last until
        // the layer is created.
        Listen(walker, heard);
        Create(additive);
        // Other listeners in the same layer change nothing.
        Listen(new GameObject("somebody").Transform, []);
        // At 3 both circles contain the walker, but only an additive layer reports both; the
        // repeated 3 must add nothing. At 8 only area 2 is left, at 15 none, and 30 is inside the
        // square.
        foreach (float x in (float[])[-20, 3, 3, 8, 15, 30]) Walk(x);
        // Removal counts as leaving: the walker still stands in area 4, hence the final -4.
        areas.RemoveAreaLayer(7);
        Assert.Equal(expected, string.Join(' ', heard));
    }

    /// <summary>When a listener is unregistered, a separate callback gets the area that its transform was in.</summary>
    [Fact]
    public void A_listener_can_be_unregistered_by_its_own_callback()
    {
        Create(additive: true);
        areas.RegisterListener(7, walker, _ => areas.UnregisterListener(7, walker), null, null, area => heard.Add($"!{area.areaId}"));
        Walk(3);
        Walk(8);
        Assert.Equal(["!1"], heard);
        // Height is ignored, so y = 50 still finds area 2.
        Assert.Equal(2, areas.CastAreaLayerById(7, new Vector3(8, 50, 0))!.areaId);
        Assert.False(areas.CastAreaLayerById(7, default)!.casted);
    }

    [Fact]
    public void A_listener_unregistered_on_leaving_an_area_is_not_notified_of_the_next_one()
    {
        Create(additive: false);
        areas.RegisterListener(
            7, walker, area => heard.Add($"+{area.areaId}"), _ => areas.UnregisterListener(7, walker), (now, before) => heard.Add($"{now?.areaId ?? 0}/{before?.areaId ?? 0}"), null);
        Walk(3);
        // Leaving area 1 unregisters the walker before area 2 is entered, so neither +2 nor 2/1
        // may follow.
        Walk(8);
        Assert.Equal(["+1", "1/0"], heard);
        Assert.False(areas.CastAreaLayerById(7, new Vector3(8, 0, 0))!.casted);
    }

    /// <param name="last">The callback that removes the layer: "+1" on entering area 1, "-1" on leaving it.</param>
    [Theory]
    [InlineData("+1", "+1 -1 0/1")]
    [InlineData("-1", "+1 1/0 -1 0/1")]
    public void A_listener_that_removes_the_area_layer_in_its_callback_is_notified_of_leaving_its_area(string last, string expected)
    {
        Create(additive: false);
        void Hear(string what)
        {
            heard.Add(what);
            // This runs inside a notification. Removal on +1 replaces the pending 1/0 by -1 and
            // 0/1; removal on -1 must not report -1 twice.
            if (what == last) areas.RemoveAreaLayer(7);
        }

        areas.RegisterListener(7, walker, area => Hear($"+{area.areaId}"), area => Hear($"-{area.areaId}"), (now, before) => Hear($"{now?.areaId ?? 0}/{before?.areaId ?? 0}"), null);
        Walk(3);
        Walk(8);
        Assert.Equal(expected, string.Join(' ', heard));
    }

    /// <summary>
    /// Ids are list positions from 1, so the unknown third shape still takes a number. Keep the
    /// spaces between nested Lua braces: two adjoining ones would delimit an interpolation.
    /// </summary>
    private void Create(bool additive) => areas.CreateAreaLayer(7, (LuaTable)lua.DoString($$"""
        return { name = "test", additive = {{(additive ? "true" : "false")}}, areas = {
          { shape = 1, center = { 0, 9, 0 }, radius = 5 }, { shape = 1, center = { 6, 0, 0 }, radius = 5 }, { shape = 3 },
          { shape = 2, points = { { 28, -2 }, { 32, -2 }, { 32, 2 }, { 28, 2 } } } } }
        """)![0]!);

    private void Listen(Transform somebody, List<string> log) => areas.RegisterListener(
        7, somebody, area => log.Add($"+{area.areaId}"), area => log.Add($"-{area.areaId}"), (now, before) => log.Add($"{now?.areaId ?? 0}/{before?.areaId ?? 0}"), null);

    private void Walk(float x)
    {
        walker.Position = new Vector3(x, 0, 0);
        GameLoop.RunFrame(0.02);
    }
}
