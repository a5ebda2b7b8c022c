/*
 * Advances the registered clouds in the animation phase of each frame. Advance begins every cloud
 * and cuts its particles into ranges, Workers moves these through Run, and only then is every
 * cloud ended.
 */
namespace Engine.Rendering.Particles;

/// <summary>Updates all enabled particle systems once per frame.</summary>
internal sealed class ParticleStage : IParallelWork
{
    private const int ParticlesPerRange = 1024;

    private static readonly List<ParticleCloud> clouds = [];

    private readonly List<(ParticleCloud Cloud, int Start, int End)> ranges = [];

    /// <summary>
    /// Registers the single stage when the class is first used, such as by the first Add.
    /// </summary>
    static ParticleStage() => GameLoop.Add(FramePhase.Animation, new ParticleStage().Advance);

    public static void Add(ParticleCloud cloud) => clouds.Add(cloud);

    public static void Remove(ParticleCloud cloud) => clouds.Remove(cloud);

    public void Run(int start, int end)
    {
        for (int i = start; i < end; i++) ranges[i].Cloud.Move(ranges[i].Start, ranges[i].End);
    }

    private void Advance()
    {
        int particles = 0;
        foreach (var cloud in clouds)
        {
            cloud.Begin(Time.DeltaTime);
            particles += cloud.Count;
            // 2500 particles give the ranges 0 to 1024, 1024 to 2048 and 2048 to 2500.
            for (int start = 0; start < cloud.Count; start += ParticlesPerRange) ranges.Add((cloud, start, Math.Min(start + ParticlesPerRange, cloud.Count)));
        }

        // For a few particles, one thread is faster than waking others.
        Workers.Run(this, ranges.Count, particles > ParticlesPerRange ? 1 : ranges.Count);
        // The list is reused, so leftovers would be moved again next frame.
        ranges.Clear();
        foreach (var cloud in clouds) cloud.End();
    }
}
