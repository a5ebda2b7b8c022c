using BenchmarkDotNet.Attributes;
using CustomPipeline;
using Engine.Graphics;
using KX;

namespace Bench;

/// <summary>The cost of 200 lighting volumes in each frame.</summary>
[MemoryDiagnoser]
public class VolumeBenchmark
{
    private int frame;

    /// <summary>Whether the player enters or leaves a volume each second, so that the lighting is always in transition.</summary>
    [Params(false, true)]
    public bool Wanders { get; set; }

    [GlobalSetup]
    public void Build()
    {
        new GameObject("Air").AddComponent<GlobalSceneData>().useGlobalFog = true;
        for (int i = 0; i < 200; i++)
        {
            var box = new GameObject("Box").Transform;
            (box.Position, box.LocalScale) = (new Vector3(i * 20, 0, 0), new Vector3(10));
            box.GameObject.AddComponent<VolumeSceneData>();
        }
    }

    [Benchmark]
    public void RunFrame()
    {
        float x = Wanders && frame++ / 60 % 2 == 0 ? 980 : -100;
        ShaderGlobals.SetVector(KeywordStrings.MainPlayerPosition, new Vector4(x, 0, 0, 0));
        GameLoop.RunFrame(1 / 60.0);
    }
}
