using System.Globalization;

namespace Remendo.Core;

/// <summary>The content of a patch file: changed and new methods as IL instructions, and all types, members and strings that they refer to.</summary>
/// <remarks>
/// Entries of the lists refer to each other by index, from 0 on. An existing type is given by its name ("KX.Manager.LuaManager, Client").
/// The names of other types begin with a sign:
/// <code>
/// #2    class 2 of this patch
/// !0    type parameter 0 of a generic type
/// !!0   type parameter 0 of a generic method
/// [5    array of type 5; "[5,2" has two dimensions
/// &amp;5    reference to type 5
/// *5    pointer to type 5
/// =5    pinned local of type 5
/// @5,7  generic type 5 with the type argument 7
/// ^5,7  type 7 with the required modifier 5
/// ~5,7  type 7 with the optional modifier 5
/// </code>
/// </remarks>
public sealed class Patch
{
    private const ulong Magic = 0x27E8FAEA0D790DFF;

    /// <summary>The name of the generated class that holds the addresses of the replacing methods. It identifies the build.</summary>
    public string IdMap { get; set; } = "";

    public string[] Types { get; set; } = [];

    public PatchedBody[] Bodies { get; set; } = [];

    public ExternMethod[] Methods { get; set; } = [];

    public string[] Strings { get; set; } = [];

    public ExternField[] Fields { get; set; } = [];

    /// <summary>The types of the static fields that the patch adds to existing classes.</summary>
    public int[] StaticFieldTypes { get; set; } = [];

    /// <summary>
    /// The classes that the patch adds, including those that the compiler generates for iterators and closures. The first one holds all
    /// changed and new methods of existing classes.
    /// </summary>
    public AnonymousStoreyInfo[] Classes { get; set; } = [];

    public Fix[] Fixes { get; set; } = [];

    public static Patch Read(Stream stream)
    {
        using var reader = new BinaryReader(stream, System.Text.Encoding.UTF8, leaveOpen: true);
        ulong magic = reader.ReadUInt64();
        if (magic != Magic) throw new InvalidDataException($"instruction magic not match, expect {Magic}, but got {magic}");
        var patch = new Patch();
        patch.Exchange(new PatchForm(reader, null));
        return patch;
    }

    public void Write(Stream stream)
    {
        using var writer = new BinaryWriter(stream, System.Text.Encoding.UTF8, leaveOpen: true);
        writer.Write(Magic);
        Exchange(new PatchForm(null, writer));
    }

    private void Exchange(PatchForm form)
    {
        IdMap = form.Text(IdMap);
        Types = form.List(Types, form.Text);
        Bodies = form.List(Bodies, body => new PatchedBody(
            form.List(body.Steps, step => new Step(form.Number(step.Code), form.Number(step.Operand))),
            form.List(body.Handlers, one => new ExceptionHandler(
                form.Number(one.HandlerType), form.Number(one.CatchTypeId), form.Number(one.TryStart), form.Number(one.TryEnd), form.Number(one.HandlerStart), form.Number(one.HandlerEnd)))));
        Methods = form.List(Methods, method => new ExternMethod(
            form.Number(method.DeclaringType), form.Text(method.Name), Exchange(form, method.Signature), form.List(method.GenericArguments, form.Number)));
        Strings = form.List(Strings, form.Text);
        Fields = form.List(Fields, field => new ExternField(
            form.Number(field.DeclaringType), form.Text(field.Name), (FieldKind)form.Number((int)field.Kind), form.Number(field.FieldType), form.Number(field.MethodId)));
        StaticFieldTypes = form.List(StaticFieldTypes, form.Number);
        Classes = form.List(Classes, one => new AnonymousStoreyInfo(
            form.Text(one.Namespace), form.Text(one.Name), form.Number(one.Attributes), Exchange(form, one.Generics), form.Number(one.Packing), form.Number(one.Size), form.Number(one.BaseType),
            form.List(one.Interfaces, form.Number),
            form.List(one.Fields, field => new StoreyField(
                form.Text(field.Name), form.Number(field.Attributes), form.Number(field.Type), form.Bytes(field.Data), Exchange(form, field.Constant), Exchange(form, field.Marks))),
            form.List(one.VTable, method => new StoreyMethod(
                form.Text(method.Name), form.Number(method.Attributes), form.Number(method.Implementation), Exchange(form, method.Generics), Exchange(form, method.Signature),
                form.List(method.Parameters, parameter => new StoreyParameter(form.Text(parameter.Name), form.Number(parameter.Attributes), Exchange(form, parameter.Constant), Exchange(form, parameter.Marks))),
                form.Number(method.Body), form.List(method.Slots, form.Number), Exchange(form, method.Marks))),
            form.List(one.Properties, property => new StoreyProperty(
                form.Text(property.Name), form.Number(property.Attributes), Exchange(form, property.Signature), form.Number(property.Getter), form.Number(property.Setter), Exchange(form, property.Marks))),
            Exchange(form, one.Marks)));
        Fixes = form.List(Fixes, fix => new Fix(form.Number(fix.MapId), form.Number(fix.MethodId)));
    }

    private static GenericType[] Exchange(PatchForm form, GenericType[] types) =>
        form.List(types, one => new GenericType(form.Number(one.Attributes), form.List(one.Constraints, form.Number)));

    private static Mark[] Exchange(PatchForm form, Mark[] marks) => form.List(marks, mark => new Mark(form.Number(mark.Constructor), form.Bytes(mark.Value)));

    private static Constant Exchange(PatchForm form, Constant constant) => new((TypeCode)form.Number((int)constant.Kind), form.Text(constant.Text ?? ""));

    private static Signature Exchange(PatchForm form, Signature signature) => new(
        form.Number(signature.IsInstance ? 1 : 0) != 0, form.Number(signature.GenericCount), form.Number(signature.ReturnType), form.List(signature.Parameters, form.Number));
}

/// <summary>An IL instruction with its opcode. An operand that needs more space continues in the next steps.</summary>
/// <remarks>A method begins with its stack size, the number of locals and their types. Jump targets are counted from the step after these.</remarks>
public readonly record struct Step(int Code, int Operand);

/// <summary>An exception handler of a method. Its ranges are counted in steps, like jump targets; their ends are exclusive.</summary>
/// <param name="HandlerType">0 for catch, 1 for a filter, 2 for finally, 4 for fault.</param>
/// <param name="CatchTypeId">The caught type, or -1 for any; for a filter the index of its first step.</param>
public readonly record struct ExceptionHandler(int HandlerType, int CatchTypeId, int TryStart, int TryEnd, int HandlerStart, int HandlerEnd);

public readonly record struct PatchedBody(Step[] Steps, ExceptionHandler[] Handlers);

public readonly record struct Signature(bool IsInstance, int GenericCount, int ReturnType, int[] Parameters);

public readonly record struct ExternMethod(int DeclaringType, string Name, Signature Signature, int[] GenericArguments);

/// <summary>A field that the patch refers to. The fields of its own new classes count as existing.</summary>
/// <param name="FieldType">The type of the field; for a new static field its index in <see cref="Patch.StaticFieldTypes"/>.</param>
/// <param name="MethodId">The index of the body that returns the initial value of a new field, or -1.</param>
public readonly record struct ExternField(int DeclaringType, string Name, FieldKind Kind, int FieldType, int MethodId);

public enum FieldKind
{
    Existing,
    New,
    NewStatic,
}

/// <summary>A type parameter of a generic method or class, with its constraints.</summary>
public readonly record struct GenericType(int Attributes, int[] Constraints);

/// <summary>A class that the patch adds.</summary>
/// <param name="Packing">The alignment of a struct's fields in bytes; 0 for the default.</param>
/// <param name="Size">The explicit size of a struct in bytes, or 0.</param>
/// <param name="BaseType">The index of the base type, or -1.</param>
public readonly record struct AnonymousStoreyInfo(
    string Namespace, string Name, int Attributes, GenericType[] Generics, int Packing, int Size, int BaseType, int[] Interfaces, StoreyField[] Fields, StoreyMethod[] VTable,
    StoreyProperty[] Properties, Mark[] Marks);

/// <summary>A field of a new class in the patch.</summary>
/// <param name="Data">The content of a block of constant data.</param>
/// <param name="Constant">The value of a constant or an enumeration member.</param>
public readonly record struct StoreyField(string Name, int Attributes, int Type, byte[] Data, Constant Constant, Mark[] Marks);

/// <summary>A method of a new class in the patch.</summary>
/// <param name="Body">The index in <see cref="Patch.Bodies"/>; -1 for none.</param>
/// <param name="Slots">The interface methods that it implements explicitly.</param>
public readonly record struct StoreyMethod(
    string Name, int Attributes, int Implementation, GenericType[] Generics, Signature Signature, StoreyParameter[] Parameters, int Body, int[] Slots, Mark[] Marks);

public readonly record struct StoreyParameter(string Name, int Attributes, Constant Constant, Mark[] Marks);

/// <summary>A property of a new class in the patch.</summary>
/// <param name="Getter">The index of the getter among the methods of the class, or -1.</param>
public readonly record struct StoreyProperty(string Name, int Attributes, Signature Signature, int Getter, int Setter, Mark[] Marks);

/// <summary>A custom attribute of a type, member or parameter.</summary>
/// <param name="Value">The encoded arguments, as written by the compiler.</param>
public readonly record struct Mark(int Constructor, byte[] Value);

/// <summary>A constant in the metadata. <see cref="TypeCode.Empty"/> means that there is none, <see cref="TypeCode.DBNull"/> that it is null.</summary>
public readonly record struct Constant(TypeCode Kind, string Text)
{
    public static Constant Of(object? value) => value is null ? new(TypeCode.DBNull, "") : new(Convert.GetTypeCode(value), Convert.ToString(value, CultureInfo.InvariantCulture)!);

    public object? Value => Kind == TypeCode.DBNull ? null : Convert.ChangeType(Text, Kind, CultureInfo.InvariantCulture);
}

/// <summary>Replaces a method by one of the patch's bodies.</summary>
/// <param name="MapId">The number that weaving gave to the method.</param>
/// <param name="MethodId">The index of the body in <see cref="Patch.Bodies"/>.</param>
public readonly record struct Fix(int MapId, int MethodId);
