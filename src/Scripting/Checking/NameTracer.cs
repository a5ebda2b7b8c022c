namespace Scripting.Checking;

/// <summary>Follows through one function where its values come from, and notes which names it reads and sets in them.</summary>
internal sealed class NameTracer
{
    private static readonly GlobalValue globals = new("");

    private readonly ScriptNames notes;
    private readonly string file;
    private readonly CompiledFunction function;
    private readonly Value?[] upvalues;

    /// <summary>What the registers hold, as far as the last jump.</summary>
    private readonly Dictionary<int, Value> values = [];
    private readonly Dictionary<int, string> texts = [];

    /// <summary>Locals that are never set again: what they hold is known wherever they are.</summary>
    private readonly List<(Local Local, Value Value)> constants = [];

    private int at;

    private NameTracer(ScriptNames notes, string file, CompiledFunction function, Value?[] upvalues) =>
        (this.notes, this.file, this.function, this.upvalues) = (notes, file, function, upvalues);

    private int Line => function.Lines[at];

    /// <summary>Goes through a script with all its functions. It gets the globals as its one upvalue.</summary>
    public static void Trace(ScriptNames notes, string file, CompiledFunction script) =>
        notes.Modules[file] = new NameTracer(notes, file, script, [globals]).Trace() as TableValue;

    /// <summary>Gives what the function returns last.</summary>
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
                if (local.Start == at && values.TryGetValue(local.Register, out var held) && !function.SetsAgain(local)) constants.Add((local, held));

            var step = function.Code[at];
            if (step.Operation is >= Operation.FirstReturn and <= Operation.LastReturn) returned = ValueOf(step.A) ?? returned;
            var result = Follow(step);
            Keep(step, result);
        }

        return returned;
    }

    /// <summary>Notes what an instruction does with names, and gives what it puts into register A.</summary>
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

    /// <summary>A call leaves its results from its place on.</summary>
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

    /// <summary>A function may run later: only what never changes is known to it.</summary>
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

    /// <summary>Whoever gets a table may put something into it.</summary>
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
