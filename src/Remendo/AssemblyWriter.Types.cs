using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;

namespace Remendo.Core;

// Writes type references, and the signatures of fields and methods.
internal sealed partial class AssemblyWriter
{
    /// <summary>The characters that begin the name of a composed type, or of a class of the patch. See <see cref="Patch"/>.</summary>
    private const string ComposedPrefixes = "#!&*=[@^~";

    private readonly Dictionary<Type, EntityHandle> references = [];
    private readonly Dictionary<Assembly, AssemblyReferenceHandle> assemblies = [];
    private readonly Type?[] found = new Type?[patch.Types.Length];

    /// <summary>
    /// Returns an existing type, given by its index in <see cref="Patch.Types"/>; null for one that the patch itself composes or defines.
    /// </summary>
    public Type? FindType(int type)
    {
        string name = patch.Types[type];
        if (ComposedPrefixes.Contains(name[0])) return null;
        return found[type] ??= Type.GetType(name) ?? throw new InvalidDataException($"can not load type [{name}]");
    }

    private EntityHandle TokenOfType(int type)
    {
        if (FindType(type) is { } known) return Reference(known);
        string name = patch.Types[type];
        if (name[0] == '#') return MetadataTokens.TypeDefinitionHandle(int.Parse(name[1..]) + 2);
        var signature = new BlobBuilder();
        Write(signature, type);
        return metadata.AddTypeSpecification(metadata.GetOrAddBlob(signature));
    }

    private EntityHandle Reference(Type type)
    {
        if (references.TryGetValue(type, out var known)) return known;
        var scope = type.DeclaringType is { } outer ? Reference(outer) : Reference(type.Assembly);
        return references[type] = metadata.AddTypeReference(
            scope, type.IsNested || type.Namespace is null ? default : metadata.GetOrAddString(type.Namespace), metadata.GetOrAddString(type.Name));
    }

    private AssemblyReferenceHandle Reference(Assembly assembly)
    {
        if (assemblies.TryGetValue(assembly, out var known)) return known;
        var name = assembly.GetName();
        return assemblies[assembly] = metadata.AddAssemblyReference(
            metadata.GetOrAddString(name.Name!), name.Version!, default, metadata.GetOrAddBlob(name.GetPublicKeyToken() ?? []), default, default);
    }

    // ---- Signatures ------------------------------------------------------------------------------------------

    private BlobHandle SignatureOfField(int type)
    {
        var signature = new BlobBuilder();
        signature.WriteByte((byte)SignatureKind.Field);
        Write(signature, type);
        return metadata.GetOrAddBlob(signature);
    }

    private BlobHandle SignatureOf(Signature method, SignatureKind kind = SignatureKind.Method)
    {
        var signature = new BlobBuilder();
        signature.WriteByte((byte)((int)kind | (int)(method.IsInstance ? SignatureAttributes.Instance : 0) | (int)(method.GenericCount > 0 ? SignatureAttributes.Generic : 0)));
        if (method.GenericCount > 0) signature.WriteCompressedInteger(method.GenericCount);
        signature.WriteCompressedInteger(method.Parameters.Length);
        Write(signature, method.ReturnType);
        foreach (int parameter in method.Parameters) Write(signature, parameter);
        return metadata.GetOrAddBlob(signature);
    }

    private void Write(BlobBuilder signature, int type)
    {
        string name = patch.Types[type];
        if (!ComposedPrefixes.Contains(name[0]) || name[0] == '#')
        {
            if (FindType(type) is { } known && PrimitiveCode(known) is { } primitive) signature.WriteByte((byte)primitive);
            else WriteDefinition(signature, type);
            return;
        }

        int[] parts = [.. name.TrimStart('!').TrimStart(ComposedPrefixes.ToCharArray()).Split(',').Select(int.Parse)];
        switch (name[0])
        {
            case '!':
                signature.WriteByte((byte)(name.StartsWith("!!") ? SignatureTypeCode.GenericMethodParameter : SignatureTypeCode.GenericTypeParameter));
                signature.WriteCompressedInteger(parts[0]);
                break;
            case '[' when parts.Length > 1:
                signature.WriteByte((byte)SignatureTypeCode.Array);
                Write(signature, parts[0]);
                signature.WriteCompressedInteger(parts[1]);
                signature.WriteCompressedInteger(0);
                signature.WriteCompressedInteger(parts[1]);
                for (int i = 0; i < parts[1]; i++) signature.WriteCompressedSignedInteger(0);
                break;
            case '@':
                signature.WriteByte((byte)SignatureTypeCode.GenericTypeInstance);
                WriteDefinition(signature, parts[0]);
                signature.WriteCompressedInteger(parts.Length - 1);
                foreach (int argument in parts.Skip(1)) Write(signature, argument);
                break;
            case '^' or '~':
                signature.WriteByte((byte)(name[0] == '^' ? SignatureTypeCode.RequiredModifier : SignatureTypeCode.OptionalModifier));
                signature.WriteCompressedInteger(CodedIndex.TypeDefOrRefOrSpec(TokenOfType(parts[0])));
                Write(signature, parts[1]);
                break;
            default:
                signature.WriteByte((byte)(name[0] switch
                {
                    '[' => SignatureTypeCode.SZArray,
                    '&' => SignatureTypeCode.ByReference,
                    '*' => SignatureTypeCode.Pointer,
                    _ => SignatureTypeCode.Pinned,
                }));
                Write(signature, parts[0]);
                break;
        }
    }

    private void WriteDefinition(BlobBuilder signature, int type)
    {
        signature.WriteByte((byte)(IsValueType(type) ? SignatureTypeKind.ValueType : SignatureTypeKind.Class));
        signature.WriteCompressedInteger(CodedIndex.TypeDefOrRefOrSpec(TokenOfType(type)));
    }

    private bool IsValueType(int type)
    {
        if (FindType(type) is { } known) return known.IsValueType;
        int baseType = patch.Classes[int.Parse(patch.Types[type][1..])].BaseType;
        return baseType >= 0 && (FindType(baseType) == typeof(ValueType) || FindType(baseType) == typeof(Enum));
    }

    private static PrimitiveTypeCode? PrimitiveCode(Type type) =>
        (type.IsPrimitive || type == typeof(string) || type == typeof(object) || type == typeof(void) || type == typeof(TypedReference))
        && Enum.TryParse(type.Name, out PrimitiveTypeCode code) ? code : null;
}
