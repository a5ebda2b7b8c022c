/*
 * Times frames of 200 animated figures, with no rendering call of its own. Build makes the figures
 * once and gives all their Animators one shared controller, and Frame then feeds each Animator a
 * new speed and runs one pass of the game loop. The clips are random but seeded, and their
 * channels carry the same names as the bone objects.
 */
using BenchmarkDotNet.Attributes;
using Engine.Animation;

namespace Bench;

/// <summary>A frame without rendering, with 200 animated characters of 20 bones: a blend of two walk clips, and a gesture layer on top.</summary>
[MemoryDiagnoser]
public class AnimationBenchmark
{
    private const int People = 200, Bones = 20;

    private readonly List<Animator> animators = [];
    private float time;

    [GlobalSetup]
    public void Build()
    {
        var controller = new AnimatorController
        {
            Parameters = [new() { Name = "speed" }],
            Layers =
            [
                new() { States = [new() { Name = "Move", By = ["speed"], Blend = [new() { Clip = CreateClip(1), At = default }, new() { Clip = CreateClip(2), At = Vector2.One }] }] },
                new() { Parts = ["Bone 5"], States = [new() { Name = "Wave", Clip = CreateClip(3) }] },
            ],
        };
        for (int i = 0; i < People; i++)
        {
            var person = new GameObject("Person");
            var parent = person.Transform;
            for (int bone = 0; bone < Bones; bone++)
            {
                var next = new GameObject($"Bone {bone}").Transform;
                // Every fourth bone hangs directly from the person and the next three form a chain
                // below it: 0, 4, 8, 12 and 16 are chain heads, and bone 5 has 6 and 7 under it.
                next.SetParent(bone % 4 == 0 ? person.Transform : parent);
                parent = next;
            }

            var animator = person.AddComponent<Animator>();
            animator.Controller = controller;
            animators.Add(animator);
        }
    }

    [Benchmark(Description = "200 figures with two layers")]
    public void Frame()
    {
        // The speed climbs by 0.01 a frame and wraps at 1, so the blend gets a different input in
        // each frame.
        time += 0.01f;
        foreach (var animator in animators) animator.SetFloat("speed", time % 1);
        GameLoop.RunFrame(1 / 60.0);
    }

    private static AnimationClip CreateClip(int seed)
    {
        const int frames = 31;
        var random = new Random(seed);
        var channels = Enumerable.Range(0, Bones).Select(static bone => new ClipChannel($"Bone {bone}", ChannelKind.Rotation)).Append(new ClipChannel("Bone 0", ChannelKind.Position)).ToArray();
        // 20 rotations and one position make 21 channels, so 31 frames need 651 values.
        var values = new Vector4[frames * channels.Length];
        // With x, y and z below 0.3 and w at 1, normalizing gives a unit quaternion of a modest
        // rotation. The position channel is filled the same way.
        for (int i = 0; i < values.Length; i++) values[i] = Vector4.Normalize(new Vector4(random.NextSingle() * 0.3f, random.NextSingle() * 0.3f, random.NextSingle() * 0.3f, 1));
        return new AnimationClip(1, channels, values) { Wrap = WrapMode.Loop };
    }
}
