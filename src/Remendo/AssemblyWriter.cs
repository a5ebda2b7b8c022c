using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Reflection.PortableExecutable;
using System.Runtime.CompilerServices;

namespace Remendo.Core;

/// <summary>Writes a patch as an assembly that the runtime can load.</summary>
internal sealed partial class AssemblyWriter(Patch patch)
{
    private readonly MetadataBuilder metadata = new();
    private readonly BlobBuilder code = new();
    private readonly BlobBuilder constants = new();
    private readonly int[] methodRows = new int[patch.Bodies.Length];

    /// <summary>The fields that old classes get, with the bodies for their first values.</summary>
    public List<(NewFieldInfo Field, int First)> NewFields { get; } = [];

    /// <summary>The static fields that old classes get are the first of all.</summary>
    public static int TokenOfStatic(ExternField field) => MetadataTokens.GetToken(MetadataTokens.FieldDefinitionHandle(field.FieldType + 1));

    public int TokenOfMethod(int body) => MetadataTokens.GetToken(MetadataTokens.MethodDefinitionHandle(methodRows[body]));

    public byte[] Write(string name)
    {
        metadata.AddModule(0, metadata.GetOrAddString(name), metadata.GetOrAddGuid(Guid.NewGuid()), default, default);
        metadata.AddAssembly(metadata.GetOrAddString(name), new Version(1, 0), default, default, default, AssemblyHashAlgorithm.None);
        AddTypes();
        AddFields();
        AddMethods();
        foreach (var assembly in assemblies.Keys.ToArray()) Open(assembly);

        var image = new BlobBuilder();
        new ManagedPEBuilder(PEHeaderBuilder.CreateLibraryHeader(), new MetadataRootBuilder(metadata), code, constants).Serialize(image);
        return image.ToArray();
    }

    private StoreyField[] FieldsOf(int type) => type > 0 ? patch.Classes[type].Fields
        : [.. patch.StaticFieldTypes.Select(static (one, number) => new StoreyField($"{number}", (int)(FieldAttributes.Public | FieldAttributes.Static), one, []))];

    private void AddTypes()
    {
        metadata.AddTypeDefinition(default, default, metadata.GetOrAddString("<Module>"), default, MetadataTokens.FieldDefinitionHandle(1), MetadataTokens.MethodDefinitionHandle(1));
        int field = 1, method = 1;
        for (int i = 0; i < patch.Classes.Length; i++)
        {
            var one = patch.Classes[i];
            var type = metadata.AddTypeDefinition(
                (TypeAttributes)one.Attributes, default, metadata.GetOrAddString(one.Name), one.BaseType < 0 ? default : TokenOfType(one.BaseType),
                MetadataTokens.FieldDefinitionHandle(field), MetadataTokens.MethodDefinitionHandle(method));
            field += FieldsOf(i).Length;
            method += one.VTable.Length;
            if (one.Size > 0) metadata.AddTypeLayout(type, 1, (uint)one.Size);
            if (one.Length > 0) Mark(type, typeof(InlineArrayAttribute), SignatureTypeCode.Int32, value => value.WriteInt32(one.Length));
            foreach (var known in one.Interfaces.Select(TokenOfType).OrderBy(CodedIndex.TypeDefOrRefOrSpec)) metadata.AddInterfaceImplementation(type, known);
        }
    }

    private void AddFields()
    {
        for (int i = 0; i < patch.Classes.Length; i++)
        {
            foreach (var one in FieldsOf(i))
            {
                var field = metadata.AddFieldDefinition((FieldAttributes)one.Attributes, metadata.GetOrAddString(one.Name), SignatureOfField(one.Type));
                if (one.Data.Length == 0) continue;
                if (((FieldAttributes)one.Attributes).HasFlag(FieldAttributes.Literal))
                {
                    // The numbers of an enumeration are of the type of its only real field.
                    var kind = FindType(FieldsOf(i).First(static field => field.Data.Length == 0).Type)!;
                    metadata.AddConstant(field, Convert.ChangeType(BitConverter.ToInt64(one.Data), kind));
                    continue;
                }

                constants.Align(8);
                metadata.AddFieldRelativeVirtualAddress(field, constants.Count);
                constants.WriteBytes(one.Data);
            }
        }
    }

    private void AddMethods()
    {
        var generic = new List<(EntityHandle Owner, GenericType[] Types)>();
        int row = 0;
        foreach (var method in patch.Classes.SelectMany(static one => one.VTable))
        {
            row++;
            if (method.Body >= 0) methodRows[method.Body] = row;
        }

        for (int i = 0; i < patch.Classes.Length; i++)
        {
            var type = MetadataTokens.TypeDefinitionHandle(i + 2);
            generic.Add((type, patch.Classes[i].Generics));
            foreach (var one in patch.Classes[i].VTable)
            {
                var method = metadata.AddMethodDefinition(
                    (MethodAttributes)one.Attributes, (MethodImplAttributes)one.Implementation, metadata.GetOrAddString(one.Name), SignatureOf(one.Signature),
                    one.Body < 0 ? -1 : AddBody(patch.Bodies[one.Body]), default);
                generic.Add((method, one.Generics));
                foreach (int slot in one.Slots) metadata.AddMethodImplementation(type, method, TokenOfMethodReference(slot));
            }
        }

        foreach (var (owner, types) in generic.OrderBy(static one => CodedIndex.TypeOrMethodDef(one.Owner)))
        {
            for (int i = 0; i < types.Length; i++)
            {
                var type = metadata.AddGenericParameter(owner, (GenericParameterAttributes)types[i].Attributes, metadata.GetOrAddString($"T{i}"), i);
                foreach (int constraint in types[i].Constraints) metadata.AddGenericParameterConstraint(type, TokenOfType(constraint));
            }
        }
    }

    /// <summary>Patched methods may use what their classes keep for themselves.</summary>
    private void Open(Assembly assembly) =>
        Mark(EntityHandle.AssemblyDefinition, typeof(IgnoresAccessChecksToAttribute), SignatureTypeCode.String, value => value.WriteSerializedString(assembly.GetName().Name));

    /// <summary>Adds an attribute with one value.</summary>
    private void Mark(EntityHandle owner, Type attribute, SignatureTypeCode type, Action<BlobBuilder> write)
    {
        var constructor = metadata.AddMemberReference(Reference(attribute), metadata.GetOrAddString(".ctor"), metadata.GetOrAddBlob((byte[])[0x20, 1, (byte)SignatureTypeCode.Void, (byte)type]));
        var value = new BlobBuilder();
        value.WriteUInt16(1);
        write(value);
        value.WriteUInt16(0);
        metadata.AddCustomAttribute(owner, constructor, metadata.GetOrAddBlob(value));
    }
}
