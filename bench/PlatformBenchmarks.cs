using BenchmarkDotNet.Attributes;
using Engine.Input;

/// <summary>An idle frame, and platform functions that the game calls many times in each frame, such as reading a setting or a key.</summary>
[MemoryDiagnoser]
public class PlatformBenchmarks
{
    [GlobalSetup]
    public void Prepare()
    {
        Folders.Lasting = Path.Combine(Path.GetTempPath(), "platform-benchmarks");
        StoredSettings.Set("cameraMode", 1);
        Log.ToConsole = false;
    }

    [Benchmark]
    public void IdleFrame() => GameLoop.RunFrame(0.016);

    [Benchmark]
    public int ReadSetting() => StoredSettings.GetInt("cameraMode");

    [Benchmark]
    public bool AskForKey() => Keyboard.WasPressed(Key.Escape);

    [Benchmark]
    public void LogUnheard() => Log.Info("nobody listens");

    [Benchmark]
    public void MeasureHundredRegions()
    {
        Profiler.Enabled = true;
        Profiler.BeginFrame();
        for (int i = 0; i < 100; i++)
        {
            using var region = Profiler.Region("a region");
        }

        Profiler.EndFrame();
        Profiler.Enabled = false;
    }
}
