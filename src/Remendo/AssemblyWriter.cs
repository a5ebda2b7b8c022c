using System.Reflection;
using System.Reflection.Metadata;
using System.Reflection.Metadata.Ecma335;
using System.Reflection.PortableExecutable;
using System.Runtime.CompilerServices;

namespace Remendo.Core;

/// <summary>Generates an assembly from a patch, for the runtime to load.</summary>
internal sealed partial class AssemblyWriter(Patch patch)
{
    private readonly MetadataBuilder metadata = new();
    private readonly BlobBuilder code = new();
    private readonly BlobBuilder constants = new();
    private readonly int[] methodRows = new int[patch.Bodies.Length];

    /// <summary>
    /// The instance fields that the patch adds to existing classes, if they have an initial value. <c>First</c> is the index of the method body
    /// that returns the value.
    /// </summary>
    public List<(NewFieldInfo Field, int First)> NewFields { get; } = [];

    /// <summary>Returns the metadata token of a static field that the patch adds to an existing class.</summary>
    /// <remarks>These fields come first in the assembly.</remarks>
    public static int TokenOfStatic(ExternField field) => MetadataTokens.GetToken(MetadataTokens.FieldDefinitionHandle(field.FieldType + 1));

    public int TokenOfMethod(int body) => MetadataTokens.GetToken(MetadataTokens.MethodDefinitionHandle(methodRows[body]));

    public byte[] Write(string name)
    {
        metadata.AddModule(0, metadata.GetOrAddString(name), metadata.GetOrAddGuid(Guid.NewGuid()), default, default);
        metadata.AddAssembly(metadata.GetOrAddString(name), new Version(1, 0), default, default, default, AssemblyHashAlgorithm.None);
        AddTypes();
        AddFields();
        AddMethods();
        AddProperties();

        // Patched methods may use private members of their classes, and so may the methods of the patch among each other.
        foreach (string known in assemblies.Keys.Select(static assembly => assembly.GetName().Name!).Append(name).ToArray()) Open(known);

        var image = new BlobBuilder();
        new ManagedPEBuilder(PEHeaderBuilder.CreateLibraryHeader(), new MetadataRootBuilder(metadata), code, constants).Serialize(image);
        return image.ToArray();
    }

    private StoreyField[] FieldsOf(int type) => type > 0 ? patch.Classes[type].Fields
        : [.. patch.StaticFieldTypes.Select(static (one, number) => new StoreyField($"{number}", (int)(FieldAttributes.Public | FieldAttributes.Static), one, [], default, []))];

    private void AddTypes()
    {
        metadata.AddTypeDefinition(default, default, metadata.GetOrAddString("<Module>"), default, MetadataTokens.FieldDefinitionHandle(1), MetadataTokens.MethodDefinitionHandle(1));
        int field = 1, method = 1;
        for (int i = 0; i < patch.Classes.Length; i++)
        {
            var one = patch.Classes[i];
            var type = metadata.AddTypeDefinition(
                (TypeAttributes)one.Attributes, metadata.GetOrAddString(one.Namespace), metadata.GetOrAddString(one.Name), one.BaseType < 0 ? default : TokenOfType(one.BaseType),
                MetadataTokens.FieldDefinitionHandle(field), MetadataTokens.MethodDefinitionHandle(method));
            field += FieldsOf(i).Length;
            method += one.VTable.Length;
            if (one.Packing > 0 || one.Size > 0) metadata.AddTypeLayout(type, (ushort)one.Packing, (uint)one.Size);
            AddMarks(type, one.Marks);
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
                AddMarks(field, one.Marks);
                AddConstant(field, one.Constant);
                if (one.Data.Length == 0) continue;
                constants.Align(8);
                metadata.AddFieldRelativeVirtualAddress(field, constants.Count);
                constants.WriteBytes(one.Data);
            }
        }
    }

    private void AddMethods()
    {
        var generic = new List<(EntityHandle Owner, GenericType[] Types)>();
        int row = 0, parameter = 1;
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
                    one.Body < 0 ? -1 : AddBody(patch.Bodies[one.Body]), MetadataTokens.ParameterHandle(parameter));
                parameter += one.Parameters.Length;
                AddParameters(one.Parameters);
                AddMarks(method, one.Marks);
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

    private void AddParameters(StoreyParameter[] parameters)
    {
        for (int i = 0; i < parameters.Length; i++)
        {
            var added = metadata.AddParameter((ParameterAttributes)parameters[i].Attributes, metadata.GetOrAddString(parameters[i].Name), i + 1);
            AddConstant(added, parameters[i].Constant);
            AddMarks(added, parameters[i].Marks);
        }
    }

    private void AddProperties()
    {
        int firstMethod = 1;
        for (int i = 0; i < patch.Classes.Length; i++)
        {
            PropertyDefinitionHandle first = default;
            foreach (var one in patch.Classes[i].Properties)
            {
                var property = metadata.AddProperty((PropertyAttributes)one.Attributes, metadata.GetOrAddString(one.Name), SignatureOf(one.Signature, SignatureKind.Property));
                if (first.IsNil) first = property;
                if (one.Getter >= 0) metadata.AddMethodSemantics(property, MethodSemanticsAttributes.Getter, MetadataTokens.MethodDefinitionHandle(firstMethod + one.Getter));
                if (one.Setter >= 0) metadata.AddMethodSemantics(property, MethodSemanticsAttributes.Setter, MetadataTokens.MethodDefinitionHandle(firstMethod + one.Setter));
                AddMarks(property, one.Marks);
            }

            if (!first.IsNil) metadata.AddPropertyMap(MetadataTokens.TypeDefinitionHandle(i + 2), first);
            firstMethod += patch.Classes[i].VTable.Length;
        }
    }

    private void AddConstant(EntityHandle owner, Constant constant)
    {
        if (constant.Kind != TypeCode.Empty) metadata.AddConstant(owner, constant.Value);
    }

    private void AddMarks(EntityHandle owner, Mark[] marks)
    {
        foreach (var mark in marks) metadata.AddCustomAttribute(owner, TokenOfMethodReference(mark.Constructor), metadata.GetOrAddBlob(mark.Value));
    }

    private void Open(string assembly)
    {
        byte[] signature = [(byte)SignatureAttributes.Instance, 1, (byte)SignatureTypeCode.Void, (byte)SignatureTypeCode.String];
        var constructor = metadata.AddMemberReference(Reference(typeof(IgnoresAccessChecksToAttribute)), metadata.GetOrAddString(".ctor"), metadata.GetOrAddBlob(signature));
        var value = new BlobBuilder();
        value.WriteUInt16(1);
        value.WriteSerializedString(assembly);
        value.WriteUInt16(0);
        metadata.AddCustomAttribute(EntityHandle.AssemblyDefinition, constructor, metadata.GetOrAddBlob(value));
    }
}
