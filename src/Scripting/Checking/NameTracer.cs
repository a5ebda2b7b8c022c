namespace Scripting.Checking;

/// <summary>Traces the origin of values through the bytecode of a function, and records which names the function reads and sets in them.</summary>
internal sealed class NameTracer
{
    private static readonly GlobalValue globals = new("");

    private readonly ScriptNames notes;
    private readonly string file;
    private readonly CompiledFunction function;
    private readonly Value?[] upvalues;

    /// <summary>The known content of the registers since the last jump.</summary>
    private readonly Dictionary<int, Value> values = [];
    private readonly Dictionary<int, string> texts = [];

    /// <summary>Locals that are assigned only once, with their value, which is valid in their whole scope.</summary>
    private readonly List<(Local Local, Value Value)> constants = [];

    private int at;

    private NameTracer(ScriptNames notes, string file, CompiledFunction function, Value?[] upvalues) =>
        (this.notes, this.file, this.function, this.upvalues) = (notes, file, function, upvalues);

    private int Line => function.Lines[at];

    /// <summary>Traces a script with all its functions. Its only upvalue is the table of globals.</summary>
    public static void Trace(ScriptNames notes, string file, CompiledFunction script) =>
        notes.Modules[file] = new NameTracer(notes, file, script, [globals]).Trace() as TableValue;

    /// <summary>Traces the function and returns the value of the last return statement whose value is known; null if there is none.</summary>
    private Value? Trace()
    {
        Value? returned = null;
        foreach (string text in function.Constants.OfType<string>())
        {
            if (!notes.Texts.TryGetValue(text, out var files)) notes.Texts[text] = files = [];
            files.Add(file);
        }

        for (at = 0; at < function.Code.Length; at++)
        {
            foreach (var local in function.Locals)
                if (local.Start == at && values.TryGetValue(local.Register, out var held) && !function.IsReassigned(local)) constants.Add((local, held));

            var step = function.Code[at];
            if (step.Operation is >= Operation.FirstReturn and <= Operation.LastReturn) returned = ValueOf(step.A) ?? returned;
            var result = Follow(step);
            Keep(step, result);
        }

        return returned;
    }

    /// <summary>Records the names that an instruction uses, and returns the value that it assigns to register A; null if that is unknown.</summary>
    private Value? Follow(Instruction step)
    {
        switch (step.Operation)
        {
            case Operation.Move: return Copy(ValueOf(step.B));
            case Operation.GetUpvalue: return upvalues[step.B];
            case Operation.GetUpvalueField: return Read(upvalues[step.B], function.Constants[step.C]);
            case Operation.GetField: return Read(ValueOf(step.B), function.Constants[step.C]);
            case Operation.GetByRegister: return Read(ValueOf(step.B), texts.GetValueOrDefault(step.C));
            case Operation.GetMethod when step.HasConstant: return Read(ValueOf(step.B), function.Constants[step.C]);
            case Operation.NewTable: return new TableValue();
            case Operation.Call when ValueOf(step.A) is GlobalValue { Path: "require" } && texts.TryGetValue(step.A + 1, out string? name): return Require(name);
            case Operation.SetUpvalueField: Set(upvalues[step.A], function.Constants[step.B], step); break;
            case Operation.SetField: Set(ValueOf(step.A), function.Constants[step.B], step); break;
            case Operation.SetByRegister: Set(ValueOf(step.A), texts.GetValueOrDefault(step.B), step); break;
            case Operation.Closure: TraceInner(function.Inner[step.Wide]); break;
        }

        return null;
    }

    private void Keep(Instruction step, Value? result)
    {
        if (step.MayJump) values.Clear();
        if (step.Operation == Operation.Call) Forget(step.A);
        if (!step.SetsA) return;
        values.Remove(step.A);
        texts.Remove(step.A);
        if (result is not null) values[step.A] = result;
        if (step.Operation == Operation.LoadConstant && function.Constants[step.Wide] is { } text) texts[step.A] = text;
    }

    /// <summary>Forgets the registers from an index on, which a call overwrites with its results.</summary>
    private void Forget(int from)
    {
        foreach (int register in values.Keys)
            if (register >= from) values.Remove(register);
    }

    private Value? ValueOf(int register)
    {
        foreach (var (local, value) in constants)
            if (local.Register == register && at < local.End) return value;
        return values.GetValueOrDefault(register);
    }

    private void TraceInner(CompiledFunction inner) =>
        new NameTracer(notes, file, inner, Array.ConvertAll(inner.Captures, capture => capture.IsLocal ? ConstantOf(capture.Index) : upvalues[capture.Index])).Trace();

    /// <summary>Returns the value of a captured local if it is constant, else null: the capturing function may run after another assignment.</summary>
    private Value? ConstantOf(int register) => constants.Find(constant => constant.Local.Register == register && at < constant.Local.End).Value;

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

    /// <summary>Returns a value that is copied to another register. A table is marked as open, since it may get fields through the copy.</summary>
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
