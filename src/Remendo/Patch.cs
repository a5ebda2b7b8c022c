using System.Globalization;

namespace Remendo.Core;

/// <summary>What the file of a patch holds: methods in the runtime's own instructions, and everything that they name.</summary>
/// <remarks>
/// All lists are counted from 0, and their entries know each other by these numbers. A type is the name of one that exists
/// ("KX.Manager.LuaManager, Client"), or is made of others: "#2" is the class 2 of this patch, "!0" and "!!0" are the parameters of
/// a generic type and method, and "[5", "&amp;5", "*5", "=5", "@5,7", "^5,7" and "~5,7" are arrays, references, pointers, pinned
/// locals, generic types with their arguments, and required or optional modifiers.
/// </remarks>
public sealed class Patch
{
    private const ulong Magic = 0x27E8FAEA0D790DFF;

    /// <summary>The woven class of the game that says where patched methods are. Its name tells the build.</summary>
    public string IdMap { get; set; } = "";

    public string[] Types { get; set; } = [];

    public PatchedBody[] Bodies { get; set; } = [];

    public ExternMethod[] Methods { get; set; } = [];

    public string[] Strings { get; set; } = [];

    public ExternField[] Fields { get; set; } = [];

    /// <summary>The types of the static fields that old classes get.</summary>
    public int[] StaticFieldTypes { get; set; } = [];

    /// <summary>New classes, among them what the compiler makes of routines and closures. The first one holds all methods of old classes.</summary>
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

/// <summary>One step of a method, by the runtime's number for it. What needs more room than one operand goes on in the next ones.</summary>
/// <remarks>A method begins with the depth of its stack and the number of its locals, and then their types. Jumps lead to the number of a step.</remarks>
public readonly record struct Step(int Code, int Operand);

/// <param name="HandlerType">0 catches a type, 1 has a filter, 2 is for both ways out, 4 only for the bad one.</param>
/// <param name="CatchTypeId">The type, with -1 for anything; or where the filter starts.</param>
public readonly record struct ExceptionHandler(int HandlerType, int CatchTypeId, int TryStart, int TryEnd, int HandlerStart, int HandlerEnd);

public readonly record struct PatchedBody(Step[] Steps, ExceptionHandler[] Handlers);

public readonly record struct Signature(bool IsInstance, int GenericCount, int ReturnType, int[] Parameters);

public readonly record struct ExternMethod(int DeclaringType, string Name, Signature Signature, int[] GenericArguments);

/// <param name="FieldType">Its type, or the place of a new static field among those.</param>
/// <param name="MethodId">The body that gives the first value of a new field, or -1.</param>
public readonly record struct ExternField(int DeclaringType, string Name, FieldKind Kind, int FieldType, int MethodId);

public enum FieldKind
{
    Existing,
    New,
    NewStatic,
}

/// <summary>The parameter of a generic method or class, with what it has to be.</summary>
public readonly record struct GenericType(int Attributes, int[] Constraints);

/// <summary>A class that a patch brings.</summary>
/// <param name="Packing">To what the fields of a struct are aligned, or 0.</param>
/// <param name="Size">The bytes of a struct, if it says so itself; else 0.</param>
/// <param name="BaseType">Or -1.</param>
public readonly record struct AnonymousStoreyInfo(
    string Namespace, string Name, int Attributes, GenericType[] Generics, int Packing, int Size, int BaseType, int[] Interfaces, StoreyField[] Fields, StoreyMethod[] VTable,
    StoreyProperty[] Properties, Mark[] Marks);

/// <param name="Data">What a block of constants consists of.</param>
/// <param name="Constant">The number behind a name of an enumeration.</param>
public readonly record struct StoreyField(string Name, int Attributes, int Type, byte[] Data, Constant Constant, Mark[] Marks);

/// <param name="Body">Or -1.</param>
/// <param name="Slots">The methods of interfaces that it stands for under another name.</param>
public readonly record struct StoreyMethod(
    string Name, int Attributes, int Implementation, GenericType[] Generics, Signature Signature, StoreyParameter[] Parameters, int Body, int[] Slots, Mark[] Marks);

public readonly record struct StoreyParameter(string Name, int Attributes, Constant Constant, Mark[] Marks);

/// <param name="Getter">Its place among the methods of the class, or -1.</param>
public readonly record struct StoreyProperty(string Name, int Attributes, Signature Signature, int Getter, int Setter, Mark[] Marks);

/// <summary>An attribute.</summary>
/// <param name="Value">What it was given, as the compiler has written it.</param>
public readonly record struct Mark(int Constructor, byte[] Value);

/// <summary>A value that stands beside the code. Without a kind there is none; null is of the kind <see cref="TypeCode.DBNull"/>.</summary>
public readonly record struct Constant(TypeCode Kind, string Text)
{
    public static Constant Of(object? value) => value is null ? new(TypeCode.DBNull, "") : new(Convert.GetTypeCode(value), Convert.ToString(value, CultureInfo.InvariantCulture)!);

    public object? Value => Kind == TypeCode.DBNull ? null : Convert.ChangeType(Text, Kind, CultureInfo.InvariantCulture);
}

/// <summary>Puts a body in the place of a method.</summary>
/// <param name="MapId">The number that weaving gave the method.</param>
public readonly record struct Fix(int MapId, int MethodId);
