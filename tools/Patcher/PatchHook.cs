using Mono.Cecil;
using Mono.Cecil.Cil;

namespace Patcher;

/// <summary>The instructions that weaving adds to a method. They call its replacement if a patch has one.</summary>
/// <remarks>
/// <code>
///         ldsfld IDMAP0::m123     // 0, or the address of the replacing method
///         brtrue PATCH
///         …the method as it was…
/// PATCH:  ldarg …, ldsfld IDMAP0::m123, calli, ret
/// </code>
/// </remarks>
internal static class PatchHook
{
    public const string Map = "IDMAP0";

    private const int Hidden = 0xFEEFEE;

    private static readonly OpCode[] shortArguments = [OpCodes.Ldarg_0, OpCodes.Ldarg_1, OpCodes.Ldarg_2, OpCodes.Ldarg_3];

    public static void Add(MethodDefinition method, FieldDefinition address, MethodReference find)
    {
        var body = method.Body;
        var call = new CallSite(method.ReturnType);
        if (method.HasThis) call.Parameters.Add(new ParameterDefinition(method.DeclaringType.IsValueType ? new ByReferenceType(OwnType(method)) : OwnType(method)));
        foreach (var parameter in method.Parameters) call.Parameters.Add(new ParameterDefinition(parameter.ParameterType));

        List<Instruction> patch = [.. call.Parameters.Select((_, i) => LoadArgument(method, i)), Instruction.Create(OpCodes.Ldsfld, address)];
        if (method.HasGenericParameters || method.DeclaringType.HasGenericParameters)
        {
            // A generic method is patched for its current type arguments.
            patch.Add(Instruction.Create(OpCodes.Ldtoken, OwnMethod(method)));
            patch.Add(Instruction.Create(OpCodes.Ldtoken, OwnType(method)));
            patch.Add(Instruction.Create(OpCodes.Call, find));
        }

        patch.Add(Instruction.Create(OpCodes.Calli, call));
        patch.Add(Instruction.Create(OpCodes.Ret));

        // An exception handler that extended to the end of the method must not include the new instructions.
        foreach (var handler in body.ExceptionHandlers) handler.HandlerEnd ??= patch[0];
        foreach (var instruction in patch) body.Instructions.Add(instruction);
        body.Instructions.Insert(0, Instruction.Create(OpCodes.Ldsfld, address));
        body.Instructions.Insert(1, Instruction.Create(OpCodes.Brtrue, patch[0]));

        // Hides the new instructions from debuggers.
        if (method.DebugInformation.SequencePoints is not [var first, ..] points) return;
        points.Insert(0, HiddenPoint(body.Instructions[0], first.Document));
        points.Add(HiddenPoint(patch[0], first.Document));
    }

    /// <summary>Removes the woven instructions and returns the method's number; null when it wasn't woven.</summary>
    public static int? Remove(MethodDefinition method)
    {
        if (!method.HasBody || method.Body.Instructions is not [{ Operand: FieldReference { DeclaringType: { Namespace: "Remendo" } map } address }, { Operand: Instruction patch }, ..] all
            || !map.Name.StartsWith(Map)) return null;
        foreach (var handler in method.Body.ExceptionHandlers.Where(handler => handler.HandlerEnd == patch)) handler.HandlerEnd = null;
        for (int end = all.IndexOf(patch); all.Count > end;) all.RemoveAt(all.Count - 1);
        all.RemoveAt(1);
        all.RemoveAt(0);
        return int.Parse(address.Name[1..]);
    }

    private static Instruction LoadArgument(MethodDefinition method, int number)
    {
        if (number < shortArguments.Length) return Instruction.Create(shortArguments[number]);
        return Instruction.Create(number <= byte.MaxValue ? OpCodes.Ldarg_S : OpCodes.Ldarg, method.Parameters[method.HasThis ? number - 1 : number]);
    }

    /// <summary>Returns the declaring type, instantiated with its own type parameters if it is generic.</summary>
    public static TypeReference OwnType(MethodDefinition method)
    {
        if (!method.DeclaringType.HasGenericParameters) return method.DeclaringType;
        var own = new GenericInstanceType(method.DeclaringType);
        foreach (var parameter in method.DeclaringType.GenericParameters) own.GenericArguments.Add(parameter);
        return own;
    }

    private static MethodReference OwnMethod(MethodDefinition method)
    {
        MethodReference own = method;
        if (method.DeclaringType.HasGenericParameters)
        {
            own = new MethodReference(method.Name, method.ReturnType, OwnType(method)) { HasThis = method.HasThis };
            foreach (var parameter in method.Parameters) own.Parameters.Add(new ParameterDefinition(parameter.ParameterType));
            foreach (var parameter in method.GenericParameters) own.GenericParameters.Add(new GenericParameter(parameter.Name, own));
        }

        if (!method.HasGenericParameters) return own;
        var instance = new GenericInstanceMethod(own);
        foreach (var parameter in method.GenericParameters) instance.GenericArguments.Add(parameter);
        return instance;
    }

    private static SequencePoint HiddenPoint(Instruction at, Document document) => new(at, document) { StartLine = Hidden, EndLine = Hidden };
}
