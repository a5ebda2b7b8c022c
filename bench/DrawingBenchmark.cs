using BenchmarkDotNet.Attributes;
using Engine.Graphics;
using Engine.Rendering;

namespace Bench;

/// <summary>Rendering of 10,000 moving objects with 50 meshes and 20 materials, from their transforms to the last draw call.</summary>
/// <remarks>The draw calls reach a driver that does nothing: a software renderer would run the vertex shaders on this thread.</remarks>
[MemoryDiagnoser]
public class DrawingBenchmark
{
    private const int Things = 10_000, Meshes = 50, Materials = 20;

    private readonly Transform[] things = new Transform[Things];
    private readonly Vector3[] places = new Vector3[Things];
    private float turn;

    [Params(false, true)]
    public bool Shadows { get; set; }

    [GlobalSetup]
    public void Build()
    {
        Environment.SetEnvironmentVariable("SDL_VIDEODRIVER", "offscreen");
        SilentDriver.Start(new Window("Bench", 1334, 750));
        Scenes.Create("Bench");
        var sun = new GameObject("Sun").AddComponent<Light>();
        sun.Transform.EulerAngles = new Vector3(50, 30, 0);
        sun.Shadows = Shadows ? LightShadows.Soft : LightShadows.None;
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(0, 40, -120);
        camera.Transform.LookAt(Vector3.Zero);
        camera.Far = 500;

        var materials = Enumerable.Range(0, Materials).Select(i => new Material(BuiltInMaterials.Lit) { Color = new Color(i / 20f, 0.5f, 0.5f) }).ToArray();
        var meshes = Enumerable.Range(0, Meshes).Select(_ => CreateMesh()).ToArray();
        for (int i = 0; i < Things; i++)
        {
            var thing = new GameObject("Thing").AddComponent<MeshRenderer>();
            thing.Mesh = meshes[i % Meshes];
            thing.SharedMaterial = materials[i / Meshes % Materials];
            things[i] = thing.Transform;
            places[i] = new Vector3((i % 100) - 50, 0, (i / 100) - 50);
        }
    }

    /// <summary>Only moves all objects. The difference from <see cref="MoveAndDraw"/> is the cost of rendering.</summary>
    [Benchmark(Baseline = true)]
    public void Move()
    {
        turn += 0.01f;
        var rotation = Mathx.AngleAxis(turn * 100, Vector3.UnitY);
        for (int i = 0; i < Things; i++)
        {
            things[i].LocalPosition = places[i] + new Vector3(0, turn % 1, 0);
            things[i].LocalRotation = rotation;
        }
    }

    [Benchmark]
    public void MoveAndDraw()
    {
        Move();
        RenderLoop.Render();
        Drawing.EndFrame();
    }

    private static Mesh CreateMesh()
    {
        var mesh = new Mesh { Vertices = BuiltInMeshes.Quad.Vertices, Normals = BuiltInMeshes.Quad.Normals };
        mesh.SetTriangles([0, 1, 2, 0, 2, 3]);
        return mesh;
    }
}
