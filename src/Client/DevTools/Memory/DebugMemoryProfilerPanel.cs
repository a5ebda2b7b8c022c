using Engine.Gui;

namespace KX.DevTools;

/// <summary>An object in a memory sample.</summary>
/// <param name="Size">The estimated size in bytes.</param>
internal sealed record MemorySample(string Name, string Type, long Size)
{
    /// <summary>Whether the previous object in the list has the same name, type and size, so that this one may be a duplicate.</summary>
    public bool IsDuplicate { get; init; }
}

/// <summary>A memory profiler for objects of one type: lists the largest first, and highlights possible duplicates.</summary>
/// <param name="kind">The name of the type in the panel's texts.</param>
public sealed class DebugMemoryProfilerPanel<T>(string kind) : DebugPanel where T : EngineObject
{
    private readonly Table<MemorySample> table = new(
        Column<MemorySample>.Text($"{kind} Name", static sample => sample.Name),
        Column<MemorySample>.Text("Type", static sample => sample.Type, 240),
        Column<MemorySample>.Numbers("Size", static sample => sample.Size, static sample => DebugToolUtil.GetSizeString(sample.Size)))
    {
        ColorOf = static sample => sample.IsDuplicate ? DebugStyles.Doubtful : Color.White,
    };

    private List<MemorySample> samples = [];
    private string summary = $"<b>Please take sample for {kind} first.</b>";

    public override void OnGUI()
    {
        Immediate.Label($"<b>{kind} Runtime Memory Information</b>");
        if (Immediate.Button($"Take Sample for {kind}", height: DebugStyles.ButtonHeight)) TakeSample();
        Immediate.Label(summary);
        if (samples.Count > 0) table.Draw(samples);
    }

    public void TakeSample()
    {
        var found = new List<T>();
        LiveObjects.Collect(found);
        samples = HighlightDuplicates(found.Select(static one => new MemorySample(one.Name, one.GetType().Name, one.MemoryEstimate)));

        var twice = samples.Where(static sample => sample.IsDuplicate).ToList();
        string duplicates = twice.Count > 0 ? $", while {twice.Count} {kind}s ({Sum(twice)}) might be duplicated" : "";
        summary = $"<b>{samples.Count} {kind}s ({Sum(samples)}) obtained at {DateTime.Now:yyyy-MM-dd HH:mm:ss}{duplicates}.</b>";
    }

    /// <summary>Sorts samples by size, the largest first, and highlights each that equals the one before it.</summary>
    internal static List<MemorySample> HighlightDuplicates(IEnumerable<MemorySample> samples)
    {
        var sorted = samples.OrderByDescending(static sample => sample.Size)
            .ThenBy(static sample => sample.Type, StringComparer.Ordinal).ThenBy(static sample => sample.Name, StringComparer.Ordinal).ToList();
        for (int i = sorted.Count - 1; i > 0; i--) sorted[i] = sorted[i] with { IsDuplicate = sorted[i] == sorted[i - 1] };
        return sorted;
    }

    private static string Sum(List<MemorySample> samples) => DebugToolUtil.GetSizeString(samples.Sum(static sample => sample.Size));
}
