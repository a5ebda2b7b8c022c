using System.Buffers.Binary;
using System.Reflection.Emit;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Remendo.Core;

// Writes the method bodies of a patch.
internal sealed partial class AssemblyWriter
{
    private static readonly Dictionary<int, OpCode> opCodes = typeof(OpCodes).GetFields().Select(static field => (OpCode)field.GetValue(null)!).ToDictionary(static code => (int)(ushort)code.Value);

    private readonly Dictionary<int, int> newFieldNumbers = [];

    private int AddBody(PatchedBody body)
    {
        var (maxStack, locals) = body.Steps[0];
        var steps = body.Steps.AsSpan(locals + 1);
        int[] offsets = new int[steps.Length + 1];
        var jumps = new List<(int At, int From, int Target)>();
        var text = new MemoryStream();
        var il = new BinaryWriter(text);
        for (int i = 0; i < steps.Length; i++)
        {
            offsets[i] = (int)text.Position;
            var (number, operand) = steps[i];
            if (WriteNewField(il, number, operand)) continue;
            var code = opCodes[number];
            if (code.Size == 2) il.Write((byte)(number >> 8));
            il.Write((byte)number);
            switch (code.OperandType)
            {
                case OperandType.InlineNone:
                    break;
                case OperandType.ShortInlineI:
                    il.Write((byte)operand);
                    break;
                case OperandType.InlineVar:
                    il.Write((ushort)operand);
                    break;
                case OperandType.InlineI or OperandType.ShortInlineR:
                    il.Write(operand);
                    break;
                case OperandType.InlineI8 or OperandType.InlineR:
                    il.Write(operand);
                    il.Write(steps[++i].Operand);
                    break;
                case OperandType.InlineBrTarget:
                    jumps.Add(((int)text.Position, (int)text.Position + 4, operand));
                    il.Write(0);
                    break;
                case OperandType.InlineSwitch:
                    il.Write(operand);
                    int end = (int)text.Position + (4 * operand);
                    for (int left = operand; left > 0; left--)
                    {
                        jumps.Add(((int)text.Position, end, steps[++i].Operand));
                        il.Write(0);
                    }

                    break;
                case OperandType.InlineTok:
                    il.Write(MetadataTokens.GetToken(steps[++i].Operand switch { 0 => TokenOfType(operand), 1 => TokenOfMethodReference(operand), _ => TokenOfField(operand) }));
                    break;
                case OperandType.InlineType:
                    il.Write(MetadataTokens.GetToken(TokenOfType(operand)));
                    break;
                case OperandType.InlineMethod:
                    il.Write(MetadataTokens.GetToken(TokenOfMethodReference(operand)));
                    break;
                case OperandType.InlineField:
                    il.Write(MetadataTokens.GetToken(TokenOfField(operand)));
                    break;
                case OperandType.InlineString:
                    il.Write(MetadataTokens.GetToken(metadata.GetOrAddUserString(patch.Strings[operand])));
                    break;
                default:
                    throw new InvalidDataException($"The patch contains the unsupported instruction {code.Name}.");
            }
        }

        offsets[^1] = (int)text.Position;
        byte[] written = text.ToArray();
        foreach (var (at, from, target) in jumps) BinaryPrimitives.WriteInt32LittleEndian(written.AsSpan(at), offsets[target] - from);

        code.Align(4);
        var added = new MethodBodyStreamEncoder(code).AddMethodBody(written.Length, maxStack, body.Handlers.Length, hasSmallExceptionRegions: false, SignatureOfLocals(body.Steps.AsSpan(1, locals)));
        new BlobWriter(added.Instructions).WriteBytes(written);
        foreach (var one in body.Handlers)
        {
            var kind = (ExceptionRegionKind)one.HandlerType;
            added.ExceptionRegions.Add(
                kind, offsets[one.TryStart], offsets[one.TryEnd] - offsets[one.TryStart], offsets[one.HandlerStart], offsets[one.HandlerEnd] - offsets[one.HandlerStart],
                kind != ExceptionRegionKind.Catch ? default : one.CatchTypeId < 0 ? Reference(typeof(object)) : TokenOfType(one.CatchTypeId),
                kind == ExceptionRegionKind.Filter ? offsets[one.CatchTypeId] : 0);
        }

        return added.Offset;
    }

    private StandaloneSignatureHandle SignatureOfLocals(ReadOnlySpan<Step> locals)
    {
        if (locals.IsEmpty) return default;
        var signature = new BlobBuilder();
        signature.WriteByte((byte)SignatureKind.LocalVariables);
        signature.WriteCompressedInteger(locals.Length);
        foreach (var local in locals) Write(signature, local.Code);
        return metadata.AddStandaloneSignature(metadata.GetOrAddBlob(signature));
    }

    private EntityHandle TokenOfMethodReference(int number)
    {
        var method = patch.Methods[number];
        EntityHandle token = metadata.AddMemberReference(TokenOfType(method.DeclaringType), metadata.GetOrAddString(method.Name), SignatureOf(method.Signature));
        return method.GenericArguments.Length == 0 ? token : Instantiate(token, method.GenericArguments);
    }

    private MethodSpecificationHandle Instantiate(EntityHandle method, params int[] types)
    {
        var arguments = new BlobBuilder();
        arguments.WriteByte((byte)SignatureKind.MethodSpecification);
        arguments.WriteCompressedInteger(types.Length);
        foreach (int type in types) Write(arguments, type);
        return metadata.AddMethodSpecification(method, metadata.GetOrAddBlob(arguments));
    }

    // ---- Fields ----------------------------------------------------------------------------------------------

    private EntityHandle TokenOfField(int number)
    {
        var field = patch.Fields[number];
        return field.Kind == FieldKind.NewStatic
            ? MetadataTokens.FieldDefinitionHandle(field.FieldType + 1)
            : metadata.AddMemberReference(TokenOfType(field.DeclaringType), metadata.GetOrAddString(field.Name), SignatureOfField(field.FieldType));
    }

    /// <summary>
    /// Writes an access to an instance field that the patch adds to an existing class: a call to <see cref="NewFieldInfo"/>, which stores the
    /// values. Returns false, and writes nothing, for any other instruction.
    /// </summary>
    /// <param name="number">The opcode of the instruction.</param>
    private bool WriteNewField(BinaryWriter il, int number, int operand)
    {
        bool reads = number == (ushort)OpCodes.Ldfld.Value, writes = number == (ushort)OpCodes.Stfld.Value;
        if ((!reads && !writes && number != (ushort)OpCodes.Ldflda.Value) || patch.Fields[operand] is not { Kind: FieldKind.New } field) return false;
        if (!newFieldNumbers.TryGetValue(operand, out int known))
        {
            var added = new NewFieldInfo();
            newFieldNumbers[operand] = known = NewFieldInfo.Add(added);
            if (field.MethodId >= 0) NewFields.Add((added, field.MethodId));
        }

        const byte generic = 0x10, reference = (byte)SignatureTypeCode.ByReference, value = (byte)SignatureTypeCode.GenericMethodParameter;
        const byte owner = (byte)SignatureTypeCode.Object, count = (byte)SignatureTypeCode.Int32;
        byte[] signature = writes ? [generic, 1, 3, (byte)SignatureTypeCode.Void, owner, value, 0, count] : [generic, 1, 2, reference, value, 0, owner, count];
        var method = metadata.AddMemberReference(Reference(typeof(NewFieldInfo)), metadata.GetOrAddString(writes ? nameof(NewFieldInfo.Set) : nameof(NewFieldInfo.Of)), metadata.GetOrAddBlob(signature));
        il.Write((byte)OpCodes.Ldc_I4.Value);
        il.Write(known);
        il.Write((byte)OpCodes.Call.Value);
        il.Write(MetadataTokens.GetToken(Instantiate(method, field.FieldType)));
        if (!reads) return true;
        il.Write((byte)OpCodes.Ldobj.Value);
        il.Write(MetadataTokens.GetToken(TokenOfType(field.FieldType)));
        return true;
    }
}
