/*
 * Drives a SceneLoadHungry by hand: each Step runs a frame and reports the hero's position, and
 * the loader then gives pooled game objects to the scene objects in the squares around him. Fill
 * sets up the block list first, then the pool, then the objects, and collects these in `all` for
 * AssertAround. The terrain test uses only the shared parent.
 */
using DynamicScene;

namespace Client.Tests.World;

/// <summary>Tests scene objects, which are shown only near the hero.</summary>
public sealed class StreamedThingTests : IDisposable
{
    private const int Side = 8, Things = 300;

    /// <summary>
    /// The fixed seed makes the hero walk the same way in each run, so a failure can be repeated.
    /// </summary>
    private readonly Random random = new(5);
    private readonly SceneLoadHungry loader = new() { m_MaxRefreshTime = 0, m_MaxDestroyTime = 0.1f };
    private readonly SceneObjectsMap map = new() { mapOffset = new Vector2(-20, 10), mapSize = new Point2(Side * 16, Side * 16) };
    private readonly Transform parent = new GameObject("parent").Transform;
    private readonly List<SceneObject> all = [];

    public void Dispose() => Scenes.DestroyAll();

    /// <summary>Also checks that no pooled game object is lost or used twice.</summary>
    /// <param name="kept">How many objects out of range stay shown; the others are hidden.</param>
    /// <param name="oneByOne">Whether only one object is shown or hidden in each frame.</param>
    /// <param name="ready">The number of pooled game objects. 0: they are created from a template.</param>
    [Theory]
    [InlineData(0, true, 0)]
    [InlineData(0, false, 400)]
    [InlineData(8, true, 0)]
    [InlineData(0, true, 64)]
    [InlineData(8, false, 64)]
    public void After_random_movement_the_scene_objects_near_the_hero_are_shown(int kept, bool oneByOne, int ready)
    {
        (loader.m_MinCreateCount, loader.m_MaxCreateCount, loader.m_Asyn) = (kept, kept * 3, oneByOne);
        Fill(ready);
        var place = new Vector3(0, 0, 20);
        // About 50 jumps (3000 / 60) interrupt a walk that drifts by 0.45 per step towards higher
        // x.
        for (int step = 0; step < 3000; step++)
        {
            bool jumps = random.Next(60) == 0;
            if (jumps) loader.RefreshRight();
            place = jumps ? Anywhere() : place + (new Vector3(random.NextSingle() - 0.45f, 0, random.NextSingle() - 0.5f) * 9);
            // Every seventh position is not reported, so the loader also meets longer moves, and
            // now and then a RefreshRight that no position follows at once.
            if (step % 7 != 0) Step(place);
        }

        // With one object per frame, hiding and showing may take up to 300 frames each, hence
        // twice Things. The height differs in each step, but the square stays the same.
        for (int i = 0; i < 2 * Things; i++) Step(place + new Vector3(0, i * 0.001f, 0));
        AssertAround(place, kept);
        for (int leap = 0; leap < 10; leap++)
        {
            loader.RefreshRight();
            place = Anywhere();
            for (int i = 0; i < 2 * Things; i++) Step(place);
            AssertAround(place, kept);
        }
    }

    private void AssertAround(Vector3 place, int kept)
    {
        var (column, row) = SquareOf(place);
        foreach (var thing in all)
        {
            var (x, z) = SquareOf(thing.TargetInfo.position);
            bool isNear = Math.Abs(x - column) <= 1 && Math.Abs(z - row) <= 1;
            // Objects out of range are checked only if none may stay shown; which ones stay
            // otherwise is left open.
            if (isNear) Assert.Equal((true, thing.TargetInfo.position), (thing.LoadPrefab?.ActiveSelf, thing.LoadPrefab!.Transform.Position));
            else if (kept == 0) Assert.Null(thing.LoadPrefab);
        }

        var used = all.Select(static thing => thing.LoadPrefab).OfType<GameObject>().ToArray();
        // Two scene objects that share a game object would make the distinct count smaller.
        Assert.Equal(used.Length, used.Distinct().Count());
        // An active child that belongs to no scene object has been lost, and makes this count too
        // large.
        Assert.Equal(used.Length, Enumerable.Range(0, parent.ChildCount).Count(i => parent.GetChild(i).GameObject.ActiveSelf));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_scene_object_is_shown_as_soon_as_a_pooled_game_object_is_free(bool oneByOne)
    {
        int timesComplete = 0;
        loader.RefreshComplete += () => timesComplete++;
        loader.m_Asyn = oneByOne;
        var block = new SceneBlockList(map);
        loader.Init(block);
        loader.CacheInit([new StaticObjects { list = [new GameObject("only one")] }], parent);
        SceneObject[] things = [.. ((ReadOnlySpan<float>)[0, 60, 61]).ToArray().Select((x, id) =>
        {
            var place = new Vector3(x, 0, 20);
            loader.AddSceneBlockObject(new DynamicObjectInfo { objectId = id, position = place, boundsCenter = place });
            return block.FindSceneObj(id, place)!;
        })];
        // The objects at x 0, 60 and 61 are in columns 1, 5 and 5. At x 20 the hero is in column
        // 2, next to the first only. At x 60 he is in column 5 with the other two, but the pool
        // has one game object, so just one of them is shown.
        foreach (var (x, first, others) in ((float, bool, int)[])[(20, true, 0), (60, false, 1), (20, true, 0)])
        {
            for (int i = 0; i < 12; i++) Step(new Vector3(x + (i * 0.1f), 0, 20));
            Assert.Equal((first, others), (things[0].LoadPrefab is not null, things[1..].Count(static thing => thing.LoadPrefab is not null)));
        }

        Assert.Equal(oneByOne, timesComplete > 0);
    }

    [Fact]
    public void The_terrain_mesh_moves_by_whole_metres_and_only_when_the_hero_nears_the_edge_of_the_mesh()
    {
        var ground = new DynamicTerrainController();
        ground.Init(new TerrainData(), parent);
        var piece = parent.Find("DynamicTerrain")!;
        // The mesh begins 24 before the hero, cut to whole metres: 100.7 gives 76. At 108 he is 8
        // past the middle and it stays; at 109 it moves to 85. The fraction is cut towards zero,
        // so -0.5 gives -24.
        foreach (var (x, at) in ((float, float)[])[(100.7f, 76), (108, 76), (109, 85), (-0.5f, -24)])
        {
            ground.Detect(new Vector3(x, 0, 50));
            Assert.Equal(new Vector3(at, 0, 26), piece.Position);
        }

        ground.Dispose();
        GameLoop.RunFrame(0.1);
        Assert.Equal(0, parent.ChildCount);
    }

    private void Fill(int ready)
    {
        var block = new SceneBlockList(map);
        loader.Init(block);
        // The pool gets either finished objects or a template, so a run with 64 objects cannot
        // fall back on creating more.
        var template = ready > 0 ? null : new GameObject("thing");
        loader.CacheInit([new StaticObjects { list = [.. Enumerable.Range(0, ready).Select(static _ => new GameObject("thing"))], template = template }], parent);
        for (int i = 0; i < Things; i++)
        {
            var place = Anywhere();
            loader.AddSceneBlockObject(new DynamicObjectInfo { objectId = i, position = place, boundsCenter = place });
            all.Add(block.FindSceneObj(i, place)!);
        }
    }

    private void Step(Vector3 place)
    {
        GameLoop.RunFrame(0.05);
        loader.RefreshDetector(place);
    }

    private Vector3 Anywhere() => new(random.Next(-20, -20 + (Side * 16)), 0, random.Next(10, 10 + (Side * 16)));

    /// <summary>
    /// Works out the square on its own, with the offset and size of `map`, so both must be changed
    /// together. (60, 20) gives 80 / 16 and 10 / 16, thus (5, 0). The walk can leave the map; then
    /// the nearest square at the border counts.
    /// </summary>
    private static (int, int) SquareOf(Vector3 place) =>
        (Math.Clamp((int)MathF.Floor((place.X + 20) / 16), 0, Side - 1), Math.Clamp((int)MathF.Floor((place.Z - 10) / 16), 0, Side - 1));
}
