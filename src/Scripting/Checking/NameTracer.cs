namespace Scripting.Checking;

/// <summary>Records which names a function reads and sets in which tables. For that, it traces values through the function's bytecode.</summary>
internal sealed class NameTracer
{
    private static readonly GlobalValue globals = new("");

    private readonly ScriptNames notes;
    private readonly string file;
    private readonly CompiledFunction function;
    private readonly Value?[] upvalues;

    /// <summary>The known content of the registers that hold temporary values.</summary>
    private readonly Dictionary<int, Value> values = [];

    /// <summary>Locals and their values. A value is null if it is unknown, or if the local is assigned again.</summary>
    private readonly List<(Local Local, Value? Value)> locals = [];

    /// <summary>The instructions that are targets of jumps. The content of registers is unknown there.</summary>
    private readonly HashSet<int> jumpTargets = [];

    private int at;

    private NameTracer(ScriptNames notes, string file, CompiledFunction function, Value?[] upvalues) =>
        (this.notes, this.file, this.function, this.upvalues) = (notes, file, function, upvalues);

    private int Line => function.Lines[at];

    /// <summary>Records the names that a script and all its functions read or set.</summary>
    public static void Trace(ScriptNames notes, string file, CompiledFunction script)
    {
        if (!Array.Exists(script.Code, static step => step.ReturnsValue)) notes.WithoutResult.Add(file);
        notes.Modules[file] = new NameTracer(notes, file, script, [globals]).Trace() as TableValue;
    }

    /// <summary>Traces the function and returns its result; null if that is unknown or differs between return statements.</summary>
    private Value? Trace()
    {
        var results = new HashSet<Value?>();
        foreach (string text in function.Constants.OfType<string>())
        {
            if (!notes.Texts.TryGetValue(text, out var files)) notes.Texts[text] = files = [];
            files.Add(file);
        }

        for (at = 0; at < function.Code.Length; at++)
        {
            if (jumpTargets.Contains(at)) values.Clear();
            foreach (var local in function.Locals)
                if (local.Start == at) locals.Add((local, function.IsReassigned(local) ? null : values.GetValueOrDefault(local.Register)));

            var step = function.Code[at];
            if (step.ReturnsValue) results.Add(ValueOf(step.A));
            var result = Follow(step);
            Keep(step, result);
        }

        return results.Count == 1 ? results.Single() : null;
    }

    /// <summary>Records the names that an instruction uses, and returns the value that it assigns to register A; null if that is unknown.</summary>
    private Value? Follow(Instruction step)
    {
        switch (step.Operation)
        {
            case Operation.LoadConstant: return function.Constants[step.Wide] is { } text ? new TextValue(text) : null;
            case Operation.Move: return Copy(ValueOf(step.B));
            case Operation.GetUpvalue: return upvalues[step.B];
            case Operation.GetUpvalueField: return Read(upvalues[step.B], function.Constants[step.C]);
            case Operation.GetField: return Read(ValueOf(step.B), function.Constants[step.C]);
            case Operation.GetByRegister: return Read(ValueOf(step.B), TextOf(step.C));
            case Operation.GetMethod when step.HasConstant: return Read(ValueOf(step.B), function.Constants[step.C]);
            case Operation.NewTable: return new TableValue();
            case Operation.Call when ValueOf(step.A) is GlobalValue { Path: "require" } && TextOf(step.A + 1) is { } name: return Require(name);
            case Operation.SetUpvalueField: Set(upvalues[step.A], function.Constants[step.B], step); break;
            case Operation.SetField: Set(ValueOf(step.A), function.Constants[step.B], step); break;
            case Operation.SetByRegister: Set(ValueOf(step.A), TextOf(step.B), step); break;
            case Operation.Closure: TraceInner(function.Inner[step.Wide]); break;
        }

        return null;
    }

    private void Keep(Instruction step, Value? result)
    {
        if (step.Operation == Operation.Jump) jumpTargets.Add(at + 1 + step.Distance);
        if (step.MayJump) values.Clear();
        if (step.SetsSeveral) Forget(step.A);
        if (!step.SetsA) return;
        values.Remove(step.A);
        if (result is not null) values[step.A] = result;
    }

    /// <summary>Forgets the known content of all registers from an index on.</summary>
    private void Forget(int from)
    {
        foreach (int register in values.Keys)
            if (register >= from) values.Remove(register);
    }

    private Value? ValueOf(int register)
    {
        foreach (var (local, value) in locals)
            if (local.Register == register && at < local.End) return value;
        return values.GetValueOrDefault(register);
    }

    private string? TextOf(int register) => (ValueOf(register) as TextValue)?.Text;

    private void TraceInner(CompiledFunction inner) =>
        new NameTracer(notes, file, inner, Array.ConvertAll(inner.Captures, capture => capture.IsLocal ? ConstantOf(capture.Index) : upvalues[capture.Index])).Trace();

    /// <summary>Returns the value of a captured local. Null if the local is assigned again: the capturing function may run after that.</summary>
    private Value? ConstantOf(int register) => locals.Find(known => known.Local.Register == register && at < known.Local.End).Value;

    // ---- Names -----------------------------------------------------------------------------------------------

    private Value? Read(Value? owner, string? name)
    {
        if (name is not null) notes.Reads.Add(name);
        if (owner is null || name is null) return null;
        notes.Uses.Add(new NameUse(owner, name, file, Line));
        return (owner as GlobalValue)?[name];
    }

    private void Set(Value? owner, string? name, Instruction step)
    {
        switch (owner)
        {
            case GlobalValue { Path: "" } when name is not null: notes.Globals.Add(name); break;
            case TableValue table:
                table.Add(name);
                if (name is null) break;
                notes.Fields.Add(new NameUse(table, name, file, Line));
                if (!step.HasConstant) (ValueOf(step.C) as TableValue)?.PutInto(table, name);
                break;
            case ModuleValue module: notes.Additions.Add((module.Path, name)); break;
        }
    }

    /// <summary>Marks a copied table as one that may have any field, since scripts can add some through the copy. Returns the value.</summary>
    private static Value? Copy(Value? value)
    {
        (value as TableValue)?.Add(null);
        return value;
    }

    private ModuleValue Require(string name)
    {
        var module = new ModuleValue(ScriptFiles.PathOf(name));
        notes.Requests.Add((name, module.Path, file, Line));
        return module;
    }
}
