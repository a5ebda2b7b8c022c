using Mono.Cecil;
using Mono.Cecil.Cil;

namespace Patcher;

/// <summary>The field initializer in a constructor: the consecutive instructions that compute and set the field's initial value.</summary>
internal sealed class FieldInitializer
{
    private readonly FieldDefinition field;
    private readonly MethodDefinition constructor;
    private readonly int start;
    private readonly int end;

    /// <summary>
    /// The index of the instruction that loads the object whose field is set. The initializer may begin earlier, at <see cref="start"/>, by filling a
    /// collection.
    /// </summary>
    private readonly int self;

    private FieldInitializer(FieldDefinition field, MethodDefinition constructor, int end)
    {
        (this.field, this.constructor, this.end) = (field, constructor, end);
        var all = constructor.Body.Instructions;
        int[] depths = DepthsOf(constructor.Body);
        Build.Number(constructor.Body);
        start = self = LastPause(end);

        // A collection is filled before it is assigned to the field, so the instructions that set its locals belong to the value.
        while (!(IsWhole = !ReadsWhatWasSetBefore()) && start > 0) start = LastPause(start - 1);

        // Returns the last index up to this one where the evaluation stack is empty and that no jump crosses.
        int LastPause(int at)
        {
            while (at > 0 && (depths[at] > 0 || IsPassedOver(at))) at--;
            return at;
        }

        bool IsPassedOver(int place) =>
            all.Any(jump => TargetsOf(jump).Any(target => jump.Offset < place ? target.Offset > place : target.Offset < place));

        bool ReadsWhatWasSetBefore()
        {
            var set = new HashSet<VariableDefinition>();
            for (int i = start; i < end; i++)
            {
                if (all[i].Operand is not VariableDefinition local) continue;
                if (all[i].OpCode.Code == Code.Stloc || (all[i].OpCode.Code == Code.Ldloca && IsSetThere(i))) set.Add(local);
                else if (!set.Contains(local)) return true;
            }

            return false;
        }

        // Whether the instruction at an index takes the address of a local variable to initialize it.
        bool IsSetThere(int at)
        {
            int taker = at + 1;
            while (depths[taker + 1] > depths[at]) taker++;
            return all[taker] is { OpCode.Code: Code.Initobj } or { OpCode.Code: Code.Call, Operand: MethodReference { Name: ".ctor" } };
        }
    }

    /// <summary>Whether the field's initial value is computed independently of other instructions, so that it can be extracted.</summary>
    public bool IsWhole { get; }

    /// <summary>Returns the initializer of a field; null when it has none.</summary>
    public static FieldInitializer? Find(FieldDefinition field)
    {
        foreach (var constructor in field.DeclaringType.Methods.Where(method => method.IsConstructor && method.IsStatic == field.IsStatic))
        {
            var all = constructor.Body.Instructions;
            for (int i = 0; i < all.Count; i++)
                if (all[i].Operand == field && all[i].OpCode.Code is Code.Stfld or Code.Stsfld) return new FieldInitializer(field, constructor, i);
        }

        return null;
    }

    /// <summary>
    /// Creates a method that returns the field's initial value. Null when that depends on the object or on constructor arguments.
    /// </summary>
    public MethodDefinition? ToMethod()
    {
        var all = constructor.Body.Instructions;
        var value = new MethodDefinition($"first {field.Name}", MethodAttributes.Static, Build.WithoutModifier(field.FieldType));
        value.Body.MaxStackSize = constructor.Body.MaxStackSize;
        foreach (var local in constructor.Body.Variables) value.Body.Variables.Add(new VariableDefinition(local.VariableType));

        var copies = new Dictionary<Instruction, Instruction>();
        for (int i = start; i <= end; i++)
        {
            var copy = Instruction.Create(OpCodes.Nop);
            if (i == end) copy.OpCode = OpCodes.Ret;
            else if ((field.IsStatic || i != self) && (i != end - 1 || all[i].OpCode.Code != Code.Volatile)) (copy.OpCode, copy.Operand) = (all[i].OpCode, all[i].Operand);
            copies[all[i]] = copy;
            value.Body.Instructions.Add(copy);
        }

        foreach (var one in copies.Values) RedirectJump(one, copies);
        return value.Body.Instructions.Any(static one => one.OpCode.Code is Code.Ldarg or Code.Ldarga) ? null : value;
    }

    /// <summary>Removes the initializer from the constructor.</summary>
    public void Remove()
    {
        var all = constructor.Body.Instructions;
        var next = new Dictionary<Instruction, Instruction> { [all[start]] = all[end + 1] };
        for (int i = start; i <= end; i++) all.RemoveAt(start);
        foreach (var one in all) RedirectJump(one, next);
    }

    /// <summary>Redirects a jump from its targets to their replacements. Does nothing for other instructions.</summary>
    private static void RedirectJump(Instruction jump, Dictionary<Instruction, Instruction> places)
    {
        if (jump.Operand is Instruction target) jump.Operand = places.GetValueOrDefault(target, target);
        if (jump.Operand is Instruction[] targets) jump.Operand = targets.Select(one => places.GetValueOrDefault(one, one)).ToArray();
    }

    private static IEnumerable<Instruction> TargetsOf(Instruction one) => one.Operand as Instruction[] ?? (one.Operand is Instruction target ? [target] : []);

    // ---- The stack -------------------------------------------------------------------------------------------

    /// <summary>Returns the depth of the evaluation stack before each instruction, and after the last.</summary>
    private static int[] DepthsOf(MethodBody body)
    {
        var all = body.Instructions;
        int[] depths = new int[all.Count + 1];
        var known = new Dictionary<Instruction, int>();
        for (int i = 0; i < all.Count; i++)
        {
            if (known.TryGetValue(all[i], out int depth)) depths[i] = depth;
            int after = depths[i] + ChangeBy(all[i]);
            foreach (var target in TargetsOf(all[i])) known[target] = after;
            depths[i + 1] = all[i].OpCode.FlowControl is FlowControl.Branch or FlowControl.Return or FlowControl.Throw ? 0 : after;
        }

        return depths;
    }

    private static int ChangeBy(Instruction one)
    {
        var code = one.OpCode;
        if (one.Operand is not IMethodSignature called || code.FlowControl != FlowControl.Call) return CountOf($"{code.StackBehaviourPush}", "push") - CountOf($"{code.StackBehaviourPop}", "pop");
        bool isNew = code.Code == Code.Newobj;
        int taken = called.Parameters.Count + (called.HasThis && !isNew ? 1 : 0) + (code.Code == Code.Calli ? 1 : 0);
        return (isNew || called.ReturnType.MetadataType != MetadataType.Void ? 1 : 0) - taken;
    }

    /// <summary>Returns how many values an instruction pushes or pops, from the name of its stack behaviour, like "Popref_popi_pop1".</summary>
    /// <param name="word">"push" or "pop".</param>
    private static int CountOf(string behaviour, string word) =>
        behaviour.Split('_').Count(part => part.StartsWith(word, StringComparison.OrdinalIgnoreCase) && !part.EndsWith('0') && !part.EndsWith("All"));
}
