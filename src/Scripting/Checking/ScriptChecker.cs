using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using Scripting.Native;

namespace Scripting.Checking;

/// <summary>Static analysis of Lua scripts: finds syntax errors and undefined names.</summary>
/// <param name="state">A state with the bindings that are available to the scripts.</param>
public sealed unsafe class ScriptChecker(LuaState state)
{
    private readonly ScriptNames names = new();
    private readonly List<ScriptProblem> problems = [];

    /// <summary>The text of scripts with syntax errors. Globals named in it aren't reported as undefined: these scripts may define them.</summary>
    private readonly List<string> refused = [];

    /// <summary>Parses and adds a script, or records its syntax error. All added scripts may use the names that it defines.</summary>
    public void Add(string file, ReadOnlySpan<byte> text)
    {
        names.Modules[file] = null;
        // Loaded without its file name, since Lua shortens a long one in error messages.
        if (LuaState.Load(state.Handle, text, "=") is { } problem)
        {
            problems.Add(Split(file, problem));
            refused.Add(Encoding.UTF8.GetString(text));
        }
        else NameTracer.Trace(names, file, CompiledFunction.Parse(Dump()));
    }

    /// <summary>Returns the syntax errors of all scripts.</summary>
    public IEnumerable<ScriptProblem> FindSyntaxErrors() => problems.OrderBy(static problem => problem.File, StringComparer.Ordinal);

    /// <summary>Returns the syntax errors, undefined names and missing modules of all scripts, ordered by file and line.</summary>
    public IEnumerable<ScriptProblem> FindProblems()
    {
        foreach (var (module, name) in names.Additions) TableOf(module)?.Add(name);
        var missing = names.Requests.Where(request => FileOf(request.Path) is null && !IsBuiltIn(request.Name))
            .Select(static request => new ScriptProblem(request.File, request.Line, $"there is no script '{request.Path}'"));
        var misspelt = names.Uses.Select(use => new ScriptProblem(use.File, use.Line, FindProblem(use) ?? "")).Where(static problem => problem.Message.Length > 0);
        return misspelt.Concat(missing).Concat(problems).Distinct()
            .OrderBy(static problem => problem.File, StringComparer.Ordinal).ThenBy(static problem => problem.Line);
    }

    /// <summary>Returns the fields that scripts set in the tables that they create.</summary>
    public IEnumerable<TableField> FindFields() => names.Fields.Select(static field => new TableField(field.File, field.Line, ((TableValue)field.Owner).Path, field.Name));

    /// <summary>Returns all names by which a script's table fields may be read: those that scripts read, and all strings in other scripts.</summary>
    public IEnumerable<string> FindNamesFor(string file) => names.Texts.Where(text => text.Value.Count > 1 || !text.Value.Contains(file)).Select(static text => text.Key).Concat(names.Reads);

    private string? FindProblem(in NameUse use) => use.Owner switch
    {
        GlobalValue owner => FindProblem(owner[use.Name].Path),
        ModuleValue module when FileOf(module.Path) is { } file && names.WithoutResult.Contains(file) => $"'{module.Path}' returns nothing",
        ModuleValue module when TableOf(module.Path)?.Has(use.Name) == false => $"'{module.Path}' has no '{use.Name}'",
        // A script knows the fields of its own module.
        TableValue table when names.Modules[use.File] == table && !table.Has(use.Name) => $"this module has no '{use.Name}'",
        _ => null,
    };

    private string? FindProblem(string path)
    {
        int dot = path.IndexOf('.');
        if (names.Globals.Contains(dot < 0 ? path : path[..dot])) return null;
        if (dot < 0) return state.HasGlobal(path) || refused.Exists(text => text.Contains(path, StringComparison.Ordinal)) ? null : $"'{path}' is not defined";
        string owner = path[..path.LastIndexOf('.')];
        return !state.Types.IsName(owner) || state.Types.HasName(owner, path[(owner.Length + 1)..])
            ? null
            : $"there is no '{path}' that scripts can reach";
    }

    // ---- Modules ---------------------------------------------------------------------------------------------

    private TableValue? TableOf(string module) => FileOf(module) is { } file ? names.Modules[file] : null;

    /// <summary>Returns the file whose path is that of a module or ends with it; null if there is none.</summary>
    private string? FileOf(string module) =>
        names.Modules.ContainsKey(module) ? module : names.Modules.Keys.FirstOrDefault(file => file.EndsWith("/" + module, StringComparison.Ordinal));

    private bool IsBuiltIn(string module) => state.GetFunction("pcall")!.Call<bool>(state.GetFunction("require"), module);

    // ---- Lua's output ----------------------------------------------------------------------------------------

    /// <summary>Pops the compiled script from the Lua stack and returns its bytecode.</summary>
    private ReadOnlySpan<byte> Dump()
    {
        var dump = new List<byte>();
        var handle = new GCHandle<List<byte>>(dump);
        Lua.Dump(state.Handle, &Write, GCHandle<List<byte>>.ToIntPtr(handle), 0);
        handle.Dispose();
        Lua.Pop(state.Handle, 1);
        return CollectionsMarshal.AsSpan(dump);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int Write(nint lua, byte* data, nint size, nint dump)
    {
        GCHandle<List<byte>>.FromIntPtr(dump).Target.AddRange(new ReadOnlySpan<byte>(data, (int)size));
        return 0;
    }

    /// <summary>Parses an error message of the form ":line: message". Compiled scripts and too deeply nested code have no line.</summary>
    private static ScriptProblem Split(string file, string problem) =>
        problem.Split(':', 3) is ["", var line, var message]
            ? new ScriptProblem(file, int.Parse(line), message.TrimStart())
            : new ScriptProblem(file, 1, problem);
}
