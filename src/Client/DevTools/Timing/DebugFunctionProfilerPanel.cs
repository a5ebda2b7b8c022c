/*
 * Shows the measured times of one code region, chosen from a list of names, and exports them as
 * Markdown. OnGUI draws the list and passes the rows from GetRecords to the table. The Save
 * buttons send the same rows through Write and then SaveFile. The rows are rebuilt from
 * FunctionProfiler.name2Records on each draw, so only the chosen name and the scroll position are
 * state of the panel itself.
 */
using System.Text;
using Engine.Gui;
using KX.Utility;

namespace KX.DevTools;

/// <summary>The number of calls and the duration of the code regions that are measured by name.</summary>
public sealed class DebugFunctionProfilerPanel : DebugPanel
{
    private const string Total = "Total";

    /// <summary>
    /// Exempts the row of totals from the search, because its text is a fixed word and not the info
    /// text of a measurement.
    /// </summary>
    private readonly Table<FunctionProfiler.Record> table = new(
        Column<FunctionProfiler.Record>.Text("Name", static record => record.info),
        Column<FunctionProfiler.Record>.Numbers("Count", static record => record.count, width: 120),
        Time("TotalTime ms", static record => record.totalTime),
        Time("AvarageTime ms", static record => record.totalTime / record.count),
        Time("MaxTime ms", static record => record.maxTime))
    {
        SortedBy = 2,
        IgnoresSearch = static record => record.info == Total,
    };

    private string? name;
    private Vector2 listPosition;

    public override void OnGUI()
    {
        using var row = Immediate.Row(height: Immediate.Fill);
        using (Immediate.Column(DebugStyles.NamesWidth))
        {
            if (Immediate.Button("Clear", height: DebugStyles.ButtonHeight)) FunctionProfiler.ClearAll();
            string[] names = [.. FunctionProfiler.name2Records.Keys];
            name = DebugStyles.DrawNames(ref listPosition, names, name ?? names.FirstOrDefault());
        }

        using var column = Immediate.Column();
        if (name is null) return;
        table.Draw(GetRecords(name, table.Search), () =>
        {
            if (Immediate.Button("Save", 120)) SaveFile(Write(name, table.Search));
            // Passes an empty filter, so the file holds every region in full whatever the search
            // says.
            if (Immediate.Button("Save All", 120)) SaveFile(string.Concat(FunctionProfiler.name2Records.Keys.Select(name => Write(name, ""))));
        });
    }

    /// <summary>Returns the times of a code region for the info texts that contain the filter: their total, then those of each.</summary>
    internal static List<FunctionProfiler.Record> GetRecords(string name, string filter)
    {
        var total = new FunctionProfiler.Record(name, Total);
        var found = new List<FunctionProfiler.Record> { total };
        // A name that is no longer in the records, such as after Clear, gives just the total row.
        foreach (var record in FunctionProfiler.name2Records.GetValueOrDefault(name)?.Values.Where(record => record.info.Contains(filter, StringComparison.OrdinalIgnoreCase)) ?? [])
        {
            // Records without an info text get no row of their own but still count in the total.
            if (record.info.Length > 0) found.Add(record);
            // Two calls of 10 ms in all and three of 20 ms add up to five calls and 30 ms, so the
            // average column shows 6 ms, weighted by calls.
            total.count += record.count;
            total.totalTime += record.totalTime;
            total.maxTime = MathF.Max(total.maxTime, record.maxTime);
        }

        return found;
    }

    internal string Write(string name, string filter)
    {
        var text = new StringBuilder($"***\n## {name}{(filter.Length > 0 ? $", Filter:{filter}" : "")}\n");
        // The rows of single records already match here, so this condition decides only about the
        // total: an empty filter keeps it, "load" leaves it out.
        table.AppendMarkdown(text, table.Sort(GetRecords(name, filter)).Where(record => record.info.Contains(filter, StringComparison.OrdinalIgnoreCase)));
        return text.Append('\n').ToString();
    }

    private static void SaveFile(string text) => File.WriteAllText($"{debugDir}FunctionProfiler_{DateTime.Now:yyyyMMdd_HHmmss}.md", text);

    /// <summary>
    /// Takes seconds and shows milliseconds: 0.0125 becomes 12.50.
    /// </summary>
    private static Column<FunctionProfiler.Record> Time(string heading, Func<FunctionProfiler.Record, float> seconds) =>
        Column<FunctionProfiler.Record>.Numbers(heading, record => seconds(record), record => $"{seconds(record) * 1000:0.00}", width: 120);
}
