using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Scripting.Native;

namespace Scripting.Checking;

/// <summary>Finds mistakes in scripts without running them: errors of syntax, and names that nobody defines.</summary>
/// <param name="state">A state with the bindings that the scripts will find.</param>
public sealed unsafe class ScriptChecker(LuaState state)
{
    private readonly HashSet<string> defined = [];
    private readonly List<(string Path, string File, int Line)> used = [];
    private readonly List<ScriptProblem> problems = [];

    /// <summary>Takes a script in. What one script defines all others may use.</summary>
    public void Add(string file, ReadOnlySpan<byte> text)
    {
        if (LuaState.Load(state.Handle, text, "@" + file) is { } problem)
        {
            problems.Add(Split(file, problem));
            return;
        }

        GlobalUses.Collect(file, CompiledFunction.Parse(Dump()), defined, used);
    }

    /// <summary>The scripts that Lua itself refuses.</summary>
    public IEnumerable<ScriptProblem> FindSyntaxErrors() => problems.OrderBy(static problem => problem.File, StringComparer.Ordinal);

    /// <summary>All that is wrong with the scripts, by file and line.</summary>
    public IEnumerable<ScriptProblem> FindProblems() => used
        .Select(use => new ScriptProblem(use.File, use.Line, FindProblem(use.Path) ?? "")).Where(static problem => problem.Message.Length > 0)
        .Concat(problems).Distinct().OrderBy(static problem => problem.File, StringComparer.Ordinal).ThenBy(static problem => problem.Line);

    private string? FindProblem(string path)
    {
        int dot = path.IndexOf('.');
        if (defined.Contains(dot < 0 ? path : path[..dot])) return null;
        if (dot < 0) return state.Knows(path) ? null : $"nobody defines '{path}'";
        string owner = path[..path.LastIndexOf('.')];
        return !state.Types.IsName(owner) || state.Types.HasName(owner, path[(owner.Length + 1)..])
            ? null
            : $"there is no '{path}' that scripts can reach";
    }

    /// <summary>Takes the compiled script off the stack.</summary>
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

    /// <summary>Lua reports as "file:line: message".</summary>
    private static ScriptProblem Split(string file, string problem)
    {
        string rest = problem[(file.Length + 1)..];
        int colon = rest.IndexOf(':');
        return new ScriptProblem(file, int.Parse(rest[..colon]), rest[(colon + 2)..]);
    }
}
