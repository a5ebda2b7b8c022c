using Mono.Cecil;
using Mono.Cecil.Cil;
using Remendo.Core;

namespace Patcher;

// Translates the method bodies of a patch: IL instructions, whose operands are indices into the lists of the patch.
public sealed partial class PatchMaker
{
    /// <summary>Additional stack size: an access to a new field also pushes the number of the field.</summary>
    private const int ExtraStack = 1;

    private PatchedBody Translate(MethodDefinition method, Scope scope)
    {
        var body = method.Body;
        var places = new Dictionary<Instruction, int>();
        int count = 0;
        foreach (var step in body.Instructions)
        {
            places[step] = count;
            count += 1 + (step.OpCode.OperandType is OperandType.InlineI8 or OperandType.InlineR or OperandType.InlineTok ? 1 : (step.Operand as Instruction[])?.Length ?? 0);
        }

        List<Step> steps = [new(body.MaxStackSize + ExtraStack, body.Variables.Count), .. body.Variables.Select(local => new Step(TypeOf(local.VariableType, scope), 0))];
        foreach (var step in body.Instructions)
        {
            int code = (ushort)step.OpCode.Value;
            switch (step.Operand)
            {
                case null:
                    // A new field isn't accessed as memory, so the prefix "volatile" would be invalid there.
                    bool isIdle = step.OpCode.Code == Code.Volatile && step.Next.Operand is FieldReference next && Build.Own(next) is { } own && changes.IsOld(own.DeclaringType) && !changes.IsOld(own);
                    steps.Add(new Step(isIdle ? (ushort)OpCodes.Nop.Value : code, 0));
                    break;
                case long number:
                    AddWide(code, number);
                    break;
                case double number:
                    AddWide(code, BitConverter.DoubleToInt64Bits(number));
                    break;
                case float number:
                    steps.Add(new Step(code, BitConverter.SingleToInt32Bits(number)));
                    break;
                case string text:
                    steps.Add(new Step(code, strings.Of(text)));
                    break;
                case Instruction target:
                    steps.Add(new Step(code, places[target]));
                    break;
                case Instruction[] targets:
                    steps.Add(new Step(code, targets.Length));
                    steps.AddRange(targets.Select(target => new Step(code, places[target])));
                    break;
                case VariableDefinition local:
                    steps.Add(new Step(code, local.Index));
                    break;
                case ParameterDefinition parameter:
                    steps.Add(new Step(code, parameter.Index + (method.HasThis ? 1 : 0)));
                    break;
                case TypeReference type:
                    Add(TypeOf(type, scope), kind: 0);
                    break;
                case MethodReference called:
                    // A moved method is static, so it can't be called virtually.
                    if (step.OpCode.Code == Code.Callvirt && Build.Own(called) is { } moved && IsMoved(moved)) code = (ushort)OpCodes.Call.Value;
                    Add(MethodOf(called, scope), kind: 1);
                    break;
                case FieldReference field:
                    Add(FieldOf(field, scope), kind: 2);
                    break;
                case CallSite:
                    RefusePointer();
                    break;
                default:
                    steps.Add(new Step(code, Convert.ToInt32(step.Operand)));
                    break;
            }

            void Add(int number, int kind)
            {
                steps.Add(new Step(code, number));
                if (step.OpCode.OperandType == OperandType.InlineTok) steps.Add(new Step(code, kind));
            }
        }

        return new PatchedBody([.. steps], [.. body.ExceptionHandlers.Select(one => new Remendo.Core.ExceptionHandler(
            (int)one.HandlerType, one.FilterStart is { } filter ? places[filter] : one.CatchType is { } type ? TypeOf(type, scope) : -1,
            places[one.TryStart], places[one.TryEnd], places[one.HandlerStart], one.HandlerEnd is { } end ? places[end] : count))]);

        void AddWide(int code, long number)
        {
            steps.Add(new Step(code, (int)number));
            steps.Add(new Step(code, (int)(number >> 32)));
        }
    }
}
