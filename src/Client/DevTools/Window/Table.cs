using System.Text;
using Engine.Gui;

namespace KX.DevTools;

/// <summary>A column of a <see cref="Table{T}"/>. Without a width, it takes the remaining space.</summary>
internal sealed class Column<T>
{
    private readonly Func<T, string> text;

    private Column(string heading, float width, Func<T, string> text) => (Heading, Width, this.text) = (heading, width, text);

    public string Heading { get; }

    public float Width { get; }

    /// <summary>Returns the number by which the column is sorted, in descending order; null for text columns, which are sorted by text.</summary>
    public Func<T, double>? Number { get; private init; }

    public static Column<T> Text(string heading, Func<T, string> text, float width = 0) => new(heading, width, text);

    /// <summary>Creates a table column that shows a number for each row.</summary>
    /// <param name="text">Formats the number; by default, as an integer.</param>
    public static Column<T> Numbers(string heading, Func<T, double> number, Func<T, string>? text = null, float width = 100) =>
        new(heading, width, text ?? (row => $"{number(row):0}")) { Number = number };

    public string Write(T row) => text(row);

    public IEnumerable<T> Sort(IEnumerable<T> rows) => Number is null ? rows.OrderBy(text, StringComparer.Ordinal) : rows.OrderByDescending(Number);
}

/// <summary>A sortable table with a search field. Only visible rows are drawn.</summary>
/// <remarks>The search applies to the first column. The selection is kept when the list changes.</remarks>
internal sealed class Table<T>(params Column<T>[] columns) where T : class
{
    private const float LineHeight = 22;

    /// <summary>The space between the edge of the table's box and its rows.</summary>
    private const float Edge = 6;
    private const float ScrollBarWidth = 12;

    /// <summary>Seconds between two updates of changing rows.</summary>
    private const double UpdateInterval = 0.5;

    private List<T> shown = [];
    private T[] live = [];
    private double nextUpdate;
    private (IReadOnlyList<T>? Rows, int Count, Column<T>? Order, string Search) arranged;
    private Column<T>? order;
    private Vector2 position;

    public T? Selected { get; set; }

    public string Search { get; set; } = "";

    /// <summary>The index of the column by which the rows are sorted until another heading is clicked; by default, they keep their order.</summary>
    public int SortedBy { set => order = columns[value]; }

    /// <summary>Returns the text colour of a row; white by default.</summary>
    public Func<T, Color>? ColorOf { get; init; }

    /// <summary>Returns whether a row is shown even if it doesn't match the search.</summary>
    public Func<T, bool>? IgnoresSearch { get; init; }

    /// <summary>Draws the search field, the headings, and the filtered rows.</summary>
    /// <param name="tools">Draws controls beside the search field.</param>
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
        var found = FilterAndSort(rows);
        using var box = Immediate.Box(height: Immediate.Fill);
        foreach (var (index, rect) in Immediate.Rows(ref position, found.Count, LineHeight)) DrawRow(found[index], rect);
    }

    /// <summary>Draws rows that change. They are updated only twice a second, so that people can read them.</summary>
    /// <param name="tools">Draws controls beside the search field.</param>
    public void Draw(Func<IEnumerable<T>> rows, Action? tools = null)
    {
        if (Time.RealTime >= nextUpdate)
        {
            nextUpdate = Time.RealTime + UpdateInterval;
            live = [.. rows()];
        }

        Draw(live, tools);
    }

    public IEnumerable<T> Sort(IEnumerable<T> rows) => order?.Sort(rows) ?? rows;

    /// <summary>Appends the rows as a Markdown table, without a line break at its end.</summary>
    public void AppendMarkdown(StringBuilder into, IEnumerable<T> rows)
    {
        into.Append("| ").AppendJoin(" | ", columns.Select(static column => column.Heading)).Append(" |\n|");
        foreach (var column in columns) into.Append(" - |");
        foreach (var row in rows) into.Append("\n| ").AppendJoin(" | ", columns.Select(column => column.Write(row))).Append(" |");
    }

    // ----------------------------------------------------------------------------------------------------------

    /// <summary>Returns the filtered and sorted rows. Calculated again only when the list, its length, the order or the search changes.</summary>
    private List<T> FilterAndSort(IReadOnlyList<T> rows)
    {
        if (arranged == (rows, rows.Count, order, Search)) return shown;
        arranged = (rows, rows.Count, order, Search);
        return shown = [.. Sort(rows.Where(row => Search.Length == 0 || IgnoresSearch?.Invoke(row) == true || columns[0].Write(row).Contains(Search, StringComparison.OrdinalIgnoreCase)))];
    }

    private void DrawHeadings()
    {
        var line = Immediate.Reserve("", height: LineHeight);
        line = line with { X = line.X + Edge, Width = line.Width - (2 * Edge) - ScrollBarWidth };
        foreach (var column in columns)
        {
            string heading = column == order ? $"<b>{column.Heading}</b>" : column.Heading;
            if (Immediate.Button(TakeCell(column, ref line), heading, StyleOf(column))) order = column;
        }
    }

    private void DrawRow(T row, Rect rect)
    {
        if (row.Equals(Selected)) Immediate.Label(rect, "", DebugStyles.Selected);
        if (Immediate.Button(rect, "", GuiStyles.Label)) Selected = row;
        if (ColorOf is not null) Immediate.Tint = ColorOf(row);
        foreach (var column in columns) Immediate.Label(TakeCell(column, ref rect), column.Write(row), StyleOf(column));
        Immediate.Tint = Color.White;
    }

    /// <summary>Cuts the cell of a column off the left end of a row, and returns the cell.</summary>
    private Rect TakeCell(Column<T> column, ref Rect line)
    {
        float width = column.Width;
        if (width == 0) width = line.Width - columns.SkipWhile(other => other != column).Sum(static other => other.Width);
        var rect = line with { Width = width };
        line = line with { X = line.X + width, Width = line.Width - width };
        return rect;
    }

    private static GuiStyle StyleOf(Column<T> column) => column.Number is null ? DebugStyles.Line : DebugStyles.Number;
}
