using Mono.Cecil;
using Mono.Cecil.Cil;
using Remendo.Core;
using CompiledStep = Mono.Cecil.Cil.Instruction;
using Instruction = Remendo.Core.Instruction;
using MethodBody = Remendo.Core.MethodBody;

namespace Patcher;

// What the methods of a patch do: the compiled instructions, with numbers for all that they name.
public sealed partial class PatchMaker
{
    /// <summary>The number that tells a new field of an object needs room on the stack.</summary>
    private const int ExtraStack = 1;

    private MethodBody Translate(MethodDefinition method, Scope scope)
    {
        var body = method.Body;
        var places = new Dictionary<CompiledStep, int>();
        int count = 0;
        foreach (var step in body.Instructions)
        {
            places[step] = count;
            count += 1 + (step.OpCode.OperandType is OperandType.InlineI8 or OperandType.InlineR or OperandType.InlineTok ? 1 : (step.Operand as CompiledStep[])?.Length ?? 0);
        }

        List<Instruction> steps = [new(body.MaxStackSize + ExtraStack, body.Variables.Count), .. body.Variables.Select(local => new Instruction(TypeOf(local.VariableType, scope), 0))];
        foreach (var step in body.Instructions)
        {
            int code = (ushort)step.OpCode.Value;
            switch (step.Operand)
            {
                case null:
                    // New fields are no places in memory that one could be careful with.
                    bool isIdle = step.OpCode.Code == Code.Volatile && step.Next.Operand is Mono.Cecil.FieldReference next && Build.Own(next) is { } own && changes.IsOld(own.DeclaringType) && !changes.IsOld(own);
                    steps.Add(new Instruction(isIdle ? (ushort)OpCodes.Nop.Value : code, 0));
                    break;
                case long number:
                    AddWide(code, number);
                    break;
                case double number:
                    AddWide(code, BitConverter.DoubleToInt64Bits(number));
                    break;
                case float number:
                    steps.Add(new Instruction(code, BitConverter.SingleToInt32Bits(number)));
                    break;
                case string text:
                    steps.Add(new Instruction(code, strings.Of(text)));
                    break;
                case CompiledStep target:
                    steps.Add(new Instruction(code, places[target]));
                    break;
                case CompiledStep[] targets:
                    steps.Add(new Instruction(code, targets.Length));
                    steps.AddRange(targets.Select(target => new Instruction(code, places[target])));
                    break;
                case VariableDefinition local:
                    steps.Add(new Instruction(code, local.Index));
                    break;
                case ParameterDefinition parameter:
                    steps.Add(new Instruction(code, parameter.Index + (method.HasThis ? 1 : 0)));
                    break;
                case TypeReference type:
                    Add(TypeOf(type, scope), kind: 0);
                    break;
                case Mono.Cecil.MethodReference called:
                    // A method that is static now can't be called in the way of objects.
                    if (step.OpCode.Code == Code.Callvirt && Build.Own(called) is { } moved && IsMoved(moved)) code = (ushort)OpCodes.Call.Value;
                    Add(MethodOf(called, scope), kind: 1);
                    break;
                case Mono.Cecil.FieldReference field:
                    Add(FieldOf(field, scope), kind: 2);
                    break;
                case CallSite:
                    RefusePointer();
                    break;
                default:
                    steps.Add(new Instruction(code, Convert.ToInt32(step.Operand)));
                    break;
            }

            void Add(int number, int kind)
            {
                steps.Add(new Instruction(code, number));
                if (step.OpCode.OperandType == OperandType.InlineTok) steps.Add(new Instruction(code, kind));
            }
        }

        return new MethodBody([.. steps], [.. body.ExceptionHandlers.Select(one => new Remendo.Core.ExceptionHandler(
            (int)one.HandlerType, one.FilterStart is { } filter ? places[filter] : one.CatchType is { } type ? TypeOf(type, scope) : -1,
            places[one.TryStart], places[one.TryEnd], places[one.HandlerStart], one.HandlerEnd is { } end ? places[end] : count))]);

        void AddWide(int code, long number)
        {
            steps.Add(new Instruction(code, (int)number));
            steps.Add(new Instruction(code, (int)(number >> 32)));
        }
    }
}
