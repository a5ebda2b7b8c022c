namespace Scripting.Checking;

/// <summary>What the static analysis knows about a value.</summary>
internal abstract class Value;

/// <summary>A value read from the globals by a path like "KX.Manager.UIManager". The table of globals itself has an empty path.</summary>
internal sealed class GlobalValue(string path) : Value
{
    public string Path => path;

    public GlobalValue this[string name] => new(path.Length == 0 ? name : $"{path}.{name}");
}

/// <summary>A string constant.</summary>
internal sealed class TextValue(string text) : Value
{
    public string Text => text;
}

/// <summary>A table that a script creates.</summary>
internal sealed class TableValue : Value
{
    private readonly HashSet<string> names = [];
    private (TableValue Outer, string Name)? place;
    private bool isOpen;

    /// <summary>The path to this table from the outermost table that contains it, such as "skills.heron".</summary>
    public string Path => place is not var (outer, name) ? "" : outer.place is null ? name : $"{outer.Path}.{name}";

    public void PutInto(TableValue table, string name)
    {
        for (var outer = table; outer is not null; outer = outer.place?.Outer)
            if (outer == this) return;
        place = (table, name);
    }

    /// <summary>Adds a field. Null stands for a computed name: then the table may have any field.</summary>
    public void Add(string? name)
    {
        if (name is null) isOpen = true;
        else names.Add(name);
    }

    public bool Has(string name) => isOpen || names.Contains(name);
}

/// <summary>The result of <c>require</c>.</summary>
internal sealed class ModuleValue(string path) : Value
{
    /// <summary>The path of the module's script, relative to a search path.</summary>
    public string Path => path;
}
