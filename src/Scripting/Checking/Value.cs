namespace Scripting.Checking;

/// <summary>What the checker knows of a value.</summary>
internal abstract class Value;

/// <summary>Read from the globals by a path like "KX.Manager.UIManager". The globals themselves have an empty one.</summary>
internal sealed class GlobalValue(string path) : Value
{
    public string Path => path;

    public GlobalValue this[string name] => new(path.Length == 0 ? name : $"{path}.{name}");
}

/// <summary>A table that a script makes.</summary>
internal sealed class TableValue : Value
{
    private readonly HashSet<string> names = [];
    private (TableValue Outer, string Name)? place;
    private bool isOpen;

    /// <summary>The names that lead to it from the outermost table that it lies in, such as "skills.heron".</summary>
    public string Path => place is not var (outer, name) ? "" : outer.place is null ? name : $"{outer.Path}.{name}";

    public void PutInto(TableValue table, string name)
    {
        for (var outer = table; outer is not null; outer = outer.place?.Outer)
            if (outer == this) return;
        place = (table, name);
    }

    /// <summary>A script puts something into it. A null stands for a name that can't be told from the text: then there may be any.</summary>
    public void Add(string? name)
    {
        if (name is null) isOpen = true;
        else names.Add(name);
    }

    public bool Has(string name) => isOpen || names.Contains(name);
}

/// <summary>What a script gets for <c>require</c>.</summary>
internal sealed class ModuleValue(string path) : Value
{
    /// <summary>The file of the module, from the folder of scripts on.</summary>
    public string Path => path;
}
