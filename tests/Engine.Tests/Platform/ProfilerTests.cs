/*
 * Records two frames with nested profiler regions and checks them both in memory and in the JSON
 * capture. Work runs in the render phase and leaves its two regions open, so the profiler has to
 * close them itself. Dispose stops the capture first, since the file lies in the folder deleted
 * last.
 */
using System.Text.Json;

namespace Engine.Tests.Platform;

public sealed class ProfilerTests : IDisposable
{
    private readonly TemporaryFolder folder = new();

    public void Dispose()
    {
        Profiler.StopCapture();
        Profiler.Enabled = false;
        GameLoop.Remove(FramePhase.Render, Work);
        GameLoop.RunFrame(0);
        folder.Dispose();
    }

    [Fact]
    public void Profiler_regions_are_nested_and_written_to_the_capture_file()
    {
        string path = Path.Combine(folder.Path, "frames.json");
        GameLoop.Add(FramePhase.Render, Work);
        Profiler.StartCapture(path);
        GameLoop.RunFrame(0.01);
        GameLoop.RunFrame(0.01);
        Profiler.StopCapture();

        var regions = Profiler.LastFrame.ToArray();
        // Gui is back at depth 1, which shows that the open regions ended together with Render.
        Assert.Equal(["1 Render", "2 Load \"it\"", "3 Left open", "1 Gui"],
            regions.SkipWhile(region => region.Name != "Render").Take(4).Select(region => $"{region.Depth} {region.Name}"));
        Assert.Equal("Frame", regions[0].Name);
        Assert.All(regions, region => Assert.True(region.Start >= regions[0].Start && region.End <= regions[0].End && region.End >= region.Start));

        using var events = JsonDocument.Parse(File.ReadAllBytes(path));
        string?[] names = [.. events.RootElement.EnumerateArray().Select(entry => entry.GetProperty("name").GetString())];
        // One entry per captured frame; the quotes in the name must survive the JSON escaping.
        Assert.Equal(2, names.Count(name => name == "Load \"it\""));
    }

    private static void Work()
    {
        Profiler.Begin("Load \"it\"");
        Profiler.Begin("Left open");
    }
}
