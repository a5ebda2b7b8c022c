/*
 * Walks the bytecode of a function and its inner functions in order, tracking which registers hold
 * a path that starts at a global. Lua compiles a global x as field x of the upvalue _ENV, so paths
 * start there and grow with each field read. Reading KX.Manager.UIManager thus reports KX,
 * KX.Manager and the full path. What is known of registers belongs to one function, so each gets
 * its own instance.
 */
namespace Scripting.Checking;

/// <summary>Follows a function's use of globals, and of the fields that are read from them by name: "KX.Manager.UIManager".</summary>
internal sealed class GlobalUses
{
    private const string Root = "";

    private readonly string file;
    private readonly CompiledFunction function;
    /// <summary>
    /// The path by register: Root stands for the table of globals itself, and a missing register
    /// for unknown content.
    /// </summary>
    private readonly Dictionary<int, string> names = [];
    private readonly Dictionary<int, string> texts = [];

    private GlobalUses(string file, CompiledFunction function) => (this.file, this.function) = (file, function);

    /// <summary>Adds the names that are set, and every path that is read with its place.</summary>
    public static void Collect(string file, CompiledFunction function, HashSet<string> defined, List<(string Path, string File, int Line)> used)
    {
        new GlobalUses(file, function).Collect(defined, used);
        foreach (var inner in function.Inner) Collect(file, inner, defined, used);
    }

    private void Collect(HashSet<string> defined, List<(string Path, string File, int Line)> used)
    {
        for (int i = 0; i < function.Code.Length; i++)
        {
            var at = function.Code[i];
            if (SetName(at) is { } set) defined.Add(set);
            // Has to run before Remember, because an instruction may overwrite the register it
            // reads from, as when KX in register 0 is replaced by KX.Manager.
            string? read = ReadPath(at);
            // Skips both null, for no known path, and Root, which names no global.
            if (read?.Length > 0) used.Add((read, file, function.Lines[i]));
            Remember(at, read);
        }
    }

    private string? SetName(Instruction at) => at.Operation switch
    {
        Operation.SetUpvalueField when IsGlobals(at.A) => function.Constants[at.B],
        Operation.SetByRegister when names.GetValueOrDefault(at.A) == Root => texts.GetValueOrDefault(at.B),
        _ => null,
    };

    private string? ReadPath(Instruction at) => at.Operation switch
    {
        Operation.GetUpvalue when IsGlobals(at.B) => Root,
        Operation.GetUpvalueField when IsGlobals(at.B) => function.Constants[at.C],
        Operation.GetField => Join(at.B, function.Constants[at.C]),
        Operation.GetByRegister => Join(at.B, texts.GetValueOrDefault(at.C)),
        _ => null,
    };

    private string? Join(int register, string? field)
    {
        if (field is null || !names.TryGetValue(register, out string? owner)) return null;
        return owner == Root ? field : $"{owner}.{field}";
    }

    private void Remember(Instruction at, string? path)
    {
        // Behind a jump a register may hold something else, and a call leaves its results from its place on.
        bool isJump = at.Operation is >= Operation.FirstJump and <= Operation.LastJump or >= Operation.FirstLoop and <= Operation.LastLoop;
        if (isJump) names.Clear();
        // A call at register 2 drops the paths in 2 and above, while 0 and 1 stay known.
        if (at.Operation == Operation.Call) Forget(at.A);
        names.Remove(at.A);
        texts.Remove(at.A);
        if (path is not null) names[at.A] = path;
        if (at.Operation == Operation.LoadConstant && function.Constants[at.Wide] is { } text) texts[at.A] = text;
    }

    private void Forget(int from)
    {
        // .NET lets a dictionary remove entries while its keys are enumerated; adding one here
        // would throw.
        foreach (int register in names.Keys)
            if (register >= from) names.Remove(register);
    }

    private bool IsGlobals(int upvalue) => function.Upvalues[upvalue] == "_ENV";
}
