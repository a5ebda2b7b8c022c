/*
 * Draws the counter categories as a list and, next to it, a table of the counts in the chosen
 * category, with both read anew from Counter.counts on each OnGUI call.
 */
using Engine.Gui;
using KX.Utility;

namespace KX.DevTools;

/// <summary>The game's debug counters, by category.</summary>
public sealed class DebugCounterPanel : DebugPanel
{
    private sealed record Line(string Name, int Count);

    private readonly Table<Line> table = new(Column<Line>.Text("Name", static line => line.Name), Column<Line>.Numbers("Count", static line => line.Count)) { SortedBy = 1 };
    private string? name;
    private Vector2 listPosition;

    public override void OnGUI()
    {
        using var row = Immediate.Row(height: Immediate.Fill);
        using (Immediate.Column(DebugStyles.NamesWidth))
        {
            string[] names = [.. Counter.counts.Keys];
            name = DebugStyles.DrawNames(ref listPosition, names, name ?? names.FirstOrDefault());
        }

        using var column = Immediate.Column();
        // The chosen name is kept between calls, so a category that has gone from the counts
        // simply draws no table.
        if (name is not null && Counter.counts.TryGetValue(name, out var counts)) table.Draw([.. counts.Select(static pair => new Line(pair.Key, pair.Value))]);
    }
}
