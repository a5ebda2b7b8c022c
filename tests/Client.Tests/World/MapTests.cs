/*
 * Checks ground heights, the light map data of copied renderers, and props that appear near the
 * camera. The tests of MapCfgMgr fill the shared `data` or pass null, then call Enter, which
 * registers the prefabs, starts the game, builds the parent of the props, reports the camera and
 * runs frames until the enter action has fired. The light map test needs none of this and only
 * runs one frame.
 */
using Client.Tests.Resources;
using Engine.Graphics;
using Engine.Physics;
using Engine.Rendering;
using Engine.Tests.Assets;
using KX;

namespace Client.Tests.World;

public sealed class MapTests : IDisposable
{
    private readonly BundledGame game = new();
    /// <summary>
    /// One height for each corner of 256 by 256 squares, stored row by row along x: the height at
    /// (x, z) has the index z * 257 + x.
    /// </summary>
    private readonly MapCfgData data = new() { terrainHeight = new MapHeightInfo[257 * 257] };
    private readonly Vector3 onHill = new(100, 30, 0);
    private int entered;

    public void Dispose() => game.Dispose();

    [Fact]
    public void GetHeight_interpolates_stored_heights_and_returns_the_given_height_outside_the_map()
    {
        // The height is 20 * x + z, so swapped axes would show: (2.25, 3.5) gives 45 + 3.5 = 48.5.
        // Past the last corner the height stays level, 256 * 20 + 3 = 5123 at x 256.5, while x 257
        // and -0.1 give back the 7.
        for (int i = 0; i < data.terrainHeight.Length; i++) data.terrainHeight[i].height = (i % 257 * 20) + (i / 257);
        var map = Enter(data);
        Assert.Equal((1, 1), (entered, ShaderGlobals.GetInt("_useHeightMap")));
        foreach (var (x, z, height) in ((float, float, float)[])
            [(2, 3, 43), (2.5f, 3, 53), (2.25f, 3.5f, 48.5f), (256.5f, 3, 5123), (0, 256.5f, 256), (-0.1f, 0, 7), (257, 0, 7)])
            Assert.Equal(height, map.GetHeight(x, 7, z), 0.011f);
    }

    [Fact]
    public void Without_stored_heights_the_ground_is_found_by_a_raycast()
    {
        var map = Enter(null);
        Assert.Equal((1, 0), (entered, ShaderGlobals.GetInt("_useHeightMap")));
        var floor = new GameObject("floor").AddComponent<BoxCollider>();
        // Its top is at y 0.5, half its height above the centre. At x 50 there is nothing to hit,
        // so the given 9 comes back.
        floor.Size = new Vector3(4, 1, 4);
        BundledGame.Run();
        Assert.Equal(0.5f, map.GetHeight(0, 1, 0), 0.001f);
        Assert.Equal(9, map.GetHeight(50, 9, 0));
    }

    [Fact]
    public void A_copied_renderer_keeps_its_area_on_the_light_map()
    {
        var piece = new GameObject("piece");
        var renderer = piece.AddComponent<MeshRenderer>();
        piece.AddComponent<LightmapInfoBuilder>().lightDataInfo =
            [new CustomLightmapData(), new CustomLightmapData { render = renderer, lightmapIndex = 3, lightmapScaleOffset = new Vector4(0.5f, 0.5f, 0, 0.5f) }];
        var copy = GameObject.Instantiate(piece).GetComponent<MeshRenderer>()!;
        GameLoop.RunFrame(0.02);
        Assert.Equal((3, new Vector4(0.5f, 0.5f, 0, 0.5f)), (copy.LightMapIndex, copy.LightMapPlacement));
    }

    [Fact]
    public void Props_are_shown_only_near_the_camera()
    {
        data.mapConfig = [Stone("near", 12), Stone("far", 40), new MapConfig { name = "gone", prefabPath = "gone", pos = new Vector3(13, 0, 0) }];
        // The camera's position was reported before the map was loaded.
        var map = Enter(data, camera: new Vector4(4, 0, 0, 0));
        BundledGame.AssertLoaded(["near"], Shown);
        map.SetShowPos(new Vector4(35, 0, 0, 0));
        BundledGame.AssertLoaded(["far"], Shown);
        // From x 20, "near" is 8 away and "far" is 20 away, so the range must lie between the two.
        map.SetShowPos(new Vector4(20, 0, 0, 0));
        Assert.Equal(["near"], Shown());
        map.SetShowPos(new Vector4(float.NaN, 0, 0, 0));
        Assert.Equal(["near"], Shown());

        // Destroying the map must also end its requests for the prefab, or the pool would keep
        // them.
        EngineObject.DestroyNow(map);
        BundledGame.Run();
        Assert.DoesNotContain("stone.prefab", Framework.ResourceManager.defaultPool.name2Requests.Keys);
        BundledGame.Sweep();
        Assert.Empty(Framework.AssetMananger.taskes);

        // Takes away the parent's offset along x, as positions are relative to the parent: x 12
        // gives -88, which the parent at 100 turns into 12 again.
        MapConfig Stone(string name, float x) => new() { name = name, prefabPath = "stone.prefab", objPath = "stones", pos = new Vector3(x, 0, 0) - onHill with { Y = 0 } };
        static string[] Shown() => [.. Children().Where(child => child.GameObject.ActiveSelf).Select(child => child.GameObject.Name)];
        static IEnumerable<Transform> Children()
        {
            var parent = GameObject.Find("root/stones")!.Transform;
            for (int i = 0; i < parent.ChildCount; i++) yield return parent.GetChild(i);
        }
    }

    private MapCfgMgr Enter(MapCfgData? data, Vector4 camera = default)
    {
        game.With("Art/NewSceneRes/common/mapTerrain.prefab", null, TestBundles.Template(new GameObject("mapTerrain", new Transform())))
            .With("stone.prefab", null, TestBundles.Template(new GameObject("stone", new Transform()))).Start();
        var stones = new GameObject("stones").Transform;
        stones.SetParent(new GameObject("root").Transform);
        stones.Position = onHill;
        var map = new GameObject("start").AddComponent<MapCfgMgr>();
        map.enterGameAction = () => entered++;
        map.SetShowPos(camera);
        map.Init(data);
        Assert.True(TemporaryGame.RunUntil(() => entered > 0));
        return map;
    }
}
