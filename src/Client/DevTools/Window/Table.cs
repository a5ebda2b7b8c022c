using System.Text;
using Engine.Gui;

namespace KX.DevTools;

/// <summary>A column of a <see cref="Table{T}"/>. One without a width takes what is left.</summary>
internal sealed class Column<T>
{
    private readonly Func<T, string> text;

    private Column(string heading, float width, Func<T, string> text) => (Heading, Width, this.text) = (heading, width, text);

    public string Heading { get; }

    public float Width { get; }

    /// <summary>What it is sorted by, largest first; null for texts.</summary>
    public Func<T, double>? Number { get; private init; }

    public static Column<T> Text(string heading, Func<T, string> text, float width = 0) => new(heading, width, text);

    /// <param name="text">How the number is written; whole ones need nothing.</param>
    public static Column<T> Numbers(string heading, Func<T, double> number, Func<T, string>? text = null, float width = 100) =>
        new(heading, width, text ?? (row => $"{number(row):0}")) { Number = number };

    public string Write(T row) => text(row);

    public IEnumerable<T> Sort(IEnumerable<T> rows) => Number is null ? rows.OrderBy(text, StringComparer.Ordinal) : rows.OrderByDescending(Number);
}

/// <summary>Rows under headings that one sorts by, with a search above. Only what is in view is drawn.</summary>
/// <remarks>The first column is what is searched. What is selected stays so when the list changes.</remarks>
internal sealed class Table<T>(params Column<T>[] columns) where T : class
{
    private const float LineHeight = 22;

    /// <summary>Between the edge of the box and the rows, and for the bar beside them.</summary>
    private const float Edge = 6;
    private const float Bar = 12;

    /// <summary>Seconds between two looks at rows that change.</summary>
    private const double LookTime = 0.5;

    private List<T> shown = [];
    private T[] live = [];
    private double nextLook;
    private (IReadOnlyList<T>? Rows, int Count, Column<T>? Order, string Search) arranged;
    private Column<T>? order;
    private Vector2 position;

    public T? Selected { get; set; }

    public string Search { get; set; } = "";

    /// <summary>What the rows are sorted by; at first they come as they are.</summary>
    public int SortedBy { set => order = columns[value]; }

    /// <summary>Rows that mean something may have a colour.</summary>
    public Func<T, Color>? ColorOf { get; init; }

    /// <summary>Rows that stay, whatever is searched for.</summary>
    public Func<T, bool>? Keeps { get; init; }

    /// <param name="tools">Stands beside the search.</param>
    public void Draw(IReadOnlyList<T> rows, Action? tools = null)
    {
        using (Immediate.Row())
        {
            Immediate.Label("Search", 60);
            Search = Immediate.TextField(Search, 200);
            Immediate.FlexibleSpace();
            tools?.Invoke();
        }

        DrawHeadings();
        var found = Arrange(rows);
        using var box = Immediate.Box(height: Immediate.Fill);
        foreach (var (index, place) in Immediate.Rows(ref position, found.Count, LineHeight)) DrawRow(found[index], place);
    }

    /// <summary>Draws rows that change while one looks at them. They are asked for as often as one can read them.</summary>
    public void Draw(Func<IEnumerable<T>> rows, Action? tools = null)
    {
        if (Time.RealTime >= nextLook)
        {
            nextLook = Time.RealTime + LookTime;
            live = [.. rows()];
        }

        Draw(live, tools);
    }

    public IEnumerable<T> Sort(IEnumerable<T> rows) => order?.Sort(rows) ?? rows;

    /// <summary>Writes rows as a table of Markdown, without a line break at its end.</summary>
    public void Save(StringBuilder into, IEnumerable<T> rows)
    {
        into.Append("| ").AppendJoin(" | ", columns.Select(static column => column.Heading)).Append(" |\n|");
        foreach (var column in columns) into.Append(" - |");
        foreach (var row in rows) into.Append("\n| ").AppendJoin(" | ", columns.Select(column => column.Write(row))).Append(" |");
    }

    // ----------------------------------------------------------------------------------------------------------

    /// <summary>Finds the rows to show, in their order, when something has changed.</summary>
    private List<T> Arrange(IReadOnlyList<T> rows)
    {
        if (arranged == (rows, rows.Count, order, Search)) return shown;
        arranged = (rows, rows.Count, order, Search);
        return shown = [.. Sort(rows.Where(row => Search.Length == 0 || Keeps?.Invoke(row) == true || columns[0].Write(row).Contains(Search, StringComparison.OrdinalIgnoreCase)))];
    }

    private void DrawHeadings()
    {
        var line = Immediate.Reserve("", height: LineHeight);
        line = line with { X = line.X + Edge, Width = line.Width - (2 * Edge) - Bar };
        foreach (var column in columns)
        {
            string heading = column == order ? $"<b>{column.Heading}</b>" : column.Heading;
            if (Immediate.Button(Take(column, ref line), heading, StyleOf(column))) order = column;
        }
    }

    private void DrawRow(T row, Rect place)
    {
        if (row.Equals(Selected)) Immediate.Label(place, "", DebugStyles.Selected);
        if (Immediate.Button(place, "", GuiStyles.Label)) Selected = row;
        if (ColorOf is not null) Immediate.Tint = ColorOf(row);
        foreach (var column in columns) Immediate.Label(Take(column, ref place), column.Write(row), StyleOf(column));
        Immediate.Tint = Color.White;
    }

    /// <summary>Cuts the place of the next column off a line.</summary>
    private Rect Take(Column<T> column, ref Rect line)
    {
        float width = column.Width;
        if (width == 0) width = line.Width - columns.SkipWhile(other => other != column).Sum(static other => other.Width);
        var place = line with { Width = width };
        line = line with { X = line.X + width, Width = line.Width - width };
        return place;
    }

    private static GuiStyle StyleOf(Column<T> column) => column.Number is null ? DebugStyles.Line : DebugStyles.Number;
}
