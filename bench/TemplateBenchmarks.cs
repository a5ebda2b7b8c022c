using BenchmarkDotNet.Attributes;

/// <summary>Instantiates a template of 30 objects, all but the root with a component of usual size, and destroys the instance.</summary>
[MemoryDiagnoser]
public class TemplateBenchmarks
{
    private readonly GameObject template = CreateTemplate(30);

    [Benchmark]
    public void CopyAndDestroyThirtyObjects()
    {
        EngineObject.DestroyNow(GameObject.Instantiate(template));

        // New objects are queued for their first frame: without one, all of them would stay in memory.
        FrameHooks.RunFirstFrames();
    }

    public static GameObject CreateTemplate(int count)
    {
        var root = new GameObject("root", new Transform());
        var parent = root;
        for (int i = 1; i < count; i++)
        {
            var child = new GameObject($"part {i}", new Transform());
            child.Transform.AttachInactive(parent.Transform);
            child.AddComponent<Part>().Neighbour = parent.Transform;
            if (i % 5 == 0) parent = child;
        }

        return root;
    }

    public sealed class Part : Behaviour
    {
        public Transform? Neighbour;
        public string Label = "part";
        public float Speed = 1;
        public float Delay;
        public Vector3 Offset;
        public Color Tint = Color.White;
        public AnimationCurve Fade = AnimationCurve.EaseInOut(0, 0, 1, 1);
        public List<int> Steps = [1, 2, 3];
    }
}
