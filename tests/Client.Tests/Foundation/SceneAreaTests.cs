/*
 * Checks whether scene areas contain the right positions and call their listeners when a
 * registered object enters or leaves. CreateArea builds an area with a Recorder that logs each
 * call. Tests register objects with the static SceneArea.AddObject, move them, and run frames, in
 * which the crossings are noticed. Dispose clears that static list so that no object carries over
 * to the next test.
 */
using Framework;

namespace Client.Tests.Foundation;

public sealed class SceneAreaTests : IDisposable
{
    /// <summary>
    /// Carries the same tag as the areas from CreateArea. An object without that tag is not
    /// reported.
    /// </summary>
    private readonly Transform walker = new GameObject("walker") { Tag = "hero" }.Transform;

    public void Dispose()
    {
        SceneArea.ClearObjects();
        Scenes.DestroyAll();
    }

    /// <summary>
    /// The same 3 by 2 rectangle each time, with a different first corner and, in the last case,
    /// the opposite winding.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 0, 2, 3, 2, 3, 0)]
    [InlineData(3, 2, 3, 0, 0, 0, 0, 2)]
    [InlineData(0, 0, 3, 0, 3, 2, 0, 2)]
    public void A_scene_area_contains_the_positions_within_its_outline(float x0, float y0, float x1, float y1, float x2, float y2, float x3, float y3)
    {
        var area = CreateArea(new(x0, y0), new(x1, y1), new(x2, y2), new(x3, y3));
        // The outline is relative to the area's position, and its Y axis runs along world Z. The
        // area thus spans x from 100 to 103 and z from 0 to 2, and a height of -50 makes no
        // difference.
        area.Transform.Position = new Vector3(100, 5, 0);
        Assert.True(area.Contains(100.1f, 0.1f));
        Assert.True(area.Contains(new Vector3(102.9f, -50, 1.9f)));
        Assert.False(area.Contains(103.1f, 1));
        Assert.False(area.Contains(101, 2.1f));
    }

    [Fact]
    public void Scene_area_actions_run_once_when_an_object_enters_and_when_it_leaves()
    {
        var area = CreateArea(new(-1, -1), new(-1, 1), new(1, 1), new(1, -1));
        var heard = area.GetComponent<Recorder>()!;
        SceneArea.AddObject(walker);
        SceneArea.AddObject(new GameObject("stranger").Transform);

        GameLoop.RunFrame(0.01);
        // The walker is still inside in the second frame, which must not report it again.
        GameLoop.RunFrame(0.01);
        walker.Position = new Vector3(5, 0, 0);
        GameLoop.RunFrame(0.01);
        Assert.Equal(["in walker", "out walker"], heard.Calls);

        walker.Position = Vector3.Zero;
        // The walker is back inside but destroyed before a frame could notice, so neither an entry
        // nor an error may follow.
        EngineObject.DestroyNow(walker.GameObject);
        GameLoop.RunFrame(0.01);
        Assert.Equal(2, heard.Calls.Count);
    }

    [Fact]
    public void An_exception_in_a_scene_area_listener_does_not_stop_the_next_one()
    {
        var area = CreateArea(new(-1, -1), new(-1, 1), new(1, 1), new(1, -1));
        var heard = area.GetComponent<Recorder>()!;
        // The failing listener is put first, so the recorded call can come only from the one after
        // it.
        area.GetComponent<SceneAreaAction>()!.onEnter!.listeners.Insert(0, new() { target = heard, method = "Fail" });
        SceneArea.AddObject(walker);
        GameLoop.RunFrame(0.01);
        Assert.Equal(["in walker"], heard.Calls);
    }

    private static SceneArea CreateArea(params Vector2[] points)
    {
        var place = new GameObject("area") { Tag = "hero" };
        // The object stays inactive until its outline and listeners are set, so the components do
        // not start with half their data.
        place.SetActive(false);
        var area = place.AddComponent<SceneArea>();
        area.points = points;
        var recorder = place.AddComponent<Recorder>();
        var action = place.AddComponent<SceneAreaAction>();
        action.onEnter = Listener("CameIn");
        action.onLeave = Listener("WentOut");
        place.SetActive(true);
        return area;

        SceneAreaEvent Listener(string method) => new() { listeners = [new() { target = recorder, method = method }] };
    }

    /// <summary>
    /// The listeners name these methods by strings, so renaming one here goes unnoticed by the
    /// compiler. Any argument text is added to the entry, and the expected "in walker" has none.
    /// </summary>
    public sealed class Recorder : Behaviour
    {
        public List<string> Calls { get; } = [];

        public void CameIn(Transform who, string args) => Calls.Add($"in {who.Name}{args}");

        public void Fail(Transform who, string args) => throw new InvalidOperationException("This listener fails.");

        public void WentOut(Transform who, string args) => Calls.Add($"out {who.Name}{args}");
    }
}
