/*
 * Builds one scene and one loader from the same random places, then times them separately.
 * FrameWithoutAnyInView runs and renders whole frames with the instances outside the view, while
 * LookAround only asks the loader to search around a position. Each runs with 0 and with 10,000
 * things, and the difference is what the things cost.
 */
using BenchmarkDotNet.Attributes;
using DynamicScene;
using Engine.Graphics;
using Engine.Rendering;
using KX;

namespace Bench;

/// <summary>Measures what 10,000 small objects cost: as static instances out of view, and in the search for those to load near the hero.</summary>
[MemoryDiagnoser]
public class ThingsBenchmark
{
    private readonly SceneLoadHungry loader = new() { m_MaxRefreshTime = 0 };
    private int step;

    [Params(0, 10_000)]
    public int Things { get; set; }

    [GlobalSetup]
    public void Build()
    {
        SilentDriver.Start(new Window("Bench", 64, 64) { VerticalSync = false });
        Scenes.Create("Bench");
        var eye = new GameObject("Eye").AddComponent<Camera>();
        eye.GameObject.Tag = Camera.MainTag;
        foreach (string name in (ReadOnlySpan<string>)["CullingCamera", "CullingCamera2"])
        {
            var view = new GameObject(name).AddComponent<Camera>();
            view.Enabled = false;
            view.Transform.SetParent(eye.Transform);
        }

        var data = new InstanceObjData { objMesh = BuiltInMeshes.Quad, objMaterial = new Material(Shader.Find("Engine/Lit")) };
        // Moves z from 0..255 to -300..-45, so that all instances lie on one side of the camera at
        // the origin, out of its view.
        data.objMatrix = [.. Places().Select(static place => Matrix4x4.CreateTranslation(place - new Vector3(0, 0, 300)))];
        data.objWorldBounds = [.. data.objMatrix.Select(static matrix => new Vector4(matrix.Translation, 1))];
        new GameObject("Things").AddComponent<InstanceObjSystem>().info = new InstanceObjInfo { objDatas = [data] };

        loader.Init(new SceneBlockList(new SceneObjectsMap { cellSize = new Point2(48, 48) }));
        loader.CacheInit([new StaticObjects { template = new GameObject("Thing") }], new GameObject("Parent").Transform);
        foreach (var place in Places()) loader.AddSceneBlockObject(new DynamicObjectInfo { position = place, boundsCenter = place });
    }

    [Benchmark]
    public void FrameWithoutAnyInView()
    {
        GameLoop.RunFrame(1 / 60.0);
        RenderLoop.Render();
        Drawing.EndFrame();
    }

    /// <summary>
    /// Alternates x between 125 and 126, so that no call repeats the position of the one before.
    /// </summary>
    [Benchmark]
    public void LookAround() => loader.RefreshDetector(new Vector3(125 + (step++ % 2), 0, 125));

    /// <summary>
    /// The fixed seed yields the same places in each enumeration, so the matrices and the loader's
    /// objects match and runs stay comparable. Coordinates are whole numbers from 0 to 255, and
    /// places may repeat.
    /// </summary>
    private IEnumerable<Vector3> Places()
    {
        var dice = new Random(1);
        for (int i = 0; i < Things; i++) yield return new Vector3(dice.Next(256), 0, dice.Next(256));
    }
}
