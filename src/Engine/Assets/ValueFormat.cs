/*
 * Decides for each type how its values become bytes and back, and shares one format object per
 * type. Formats of lists and nullable values hold the format of their inner type and delegate to
 * it. ValueWriter stores the signature of each member's format in the schema, and StoredSchema
 * calls Read only where that signature still equals the current one. Read has to consume what
 * Write produced in the same order, because list elements follow each other without stored
 * lengths.
 */
using System.Collections.Concurrent;
using System.Runtime.CompilerServices;

namespace Engine.Assets;

/// <summary>The serialization format of values of one type.</summary>
internal abstract class ValueFormat
{
    private static readonly ConcurrentDictionary<Type, ValueFormat> formats = new();

    /// <summary>A description of the format, stored with the data. Stored values are ignored if the format has changed since.</summary>
    public abstract string Signature { get; }

    public abstract object? Read(ValueReader from);

    public abstract void Write(object? value, ValueWriter to);

    /// <summary>
    /// Two threads may both create a format for a new type, but only one is kept. The factory runs
    /// outside the dictionary's locks, so Create may call this method again for inner types.
    /// </summary>
    public static ValueFormat Of(Type type) => formats.GetOrAdd(type, Create);

    /// <summary>
    /// The order of the tests matters: an enum is a value type too, so it has to be caught before
    /// the test for plain values. What no test claims becomes a record.
    /// </summary>
    private static ValueFormat Create(Type type)
    {
        if (type == typeof(string)) return new TextFormat();
        if (type.IsEnum) return new EnumFormat(type);
        if (type == typeof(AnimationCurve)) return new CurveFormat();
        if (type == typeof(Gradient)) return new GradientFormat();
        if (StoredTypes.IsReference(type)) return new ReferenceFormat(type);
        // The inner type gets its own format, so int? becomes an OptionalFormat around the format
        // of int.
        if (Nullable.GetUnderlyingType(type) is { } optional) return new OptionalFormat(Of(optional));
        if (StoredTypes.ElementOf(type) is { } element)
        {
            // The element type decides between copying the whole content at once and writing
            // element by element. The constructor argument records whether Read has to return an
            // array or a List.
            var list = IsBlock(element) ? typeof(BlockFormat<>) : typeof(ListFormat<>);
            return (ValueFormat)Activator.CreateInstance(list.MakeGenericType(element), [type.IsArray])!;
        }

        // RecordFormat doesn't look up the formats of its members, so a record type that contains
        // a list of itself causes no endless recursion here.
        return IsBlock(type)
            ? (ValueFormat)Activator.CreateInstance(typeof(PlainFormat<>).MakeGenericType(type))!
            : new RecordFormat();
    }

    /// <summary>Whether values can be stored in their memory layout: they contain no references, and can't be null.</summary>
    private static bool IsBlock(Type type) =>
        type.IsValueType && StoredTypes.IsPlain(type) && Nullable.GetUnderlyingType(type) is null
        && !(bool)typeof(RuntimeHelpers).GetMethod(nameof(RuntimeHelpers.IsReferenceOrContainsReferences))!.MakeGenericMethod(type).Invoke(null, null)!;
}

/// <summary>Numbers, vectors, colours and structs of these, stored in their memory layout.</summary>
internal sealed class PlainFormat<T> : ValueFormat where T : unmanaged
{
    public override string Signature { get; } = PlainSignature.Of(typeof(T));

    public override object Read(ValueReader from) => from.Data.Read<T>();

    /// <summary>
    /// Unboxing needs exactly a T and would throw on null; IsBlock admits neither classes nor
    /// nullable types.
    /// </summary>
    public override void Write(object? value, ValueWriter to) => to.Data.Write((T)value!);
}

/// <summary>Lists and arrays of plain values, stored in their memory layout.</summary>
internal sealed class BlockFormat<T>(bool isArray) : ValueFormat where T : unmanaged
{
    public override string Signature { get; } = $"[{PlainSignature.Of(typeof(T))}]";

    public override object? Read(ValueReader from)
    {
        // The leading flag keeps null distinct from an empty list, which is stored as true and a
        // block without elements.
        if (!from.Data.ReadBool()) return null;
        var block = from.Data.ReadBlock<T>();
        return isArray ? block : new List<T>(block);
    }

    public override void Write(object? value, ValueWriter to)
    {
        to.Data.Write(value is not null);
        if (value is not null) to.Data.WriteBlock<T>(value as T[] ?? ((List<T>)value).ToArray());
    }
}

internal sealed class ListFormat<T>(bool isArray) : ValueFormat
{
    private readonly ValueFormat element = Of(typeof(T));

    /// <summary>
    /// Arrays and lists share a signature: string[] and List&lt;string&gt; both give "[text]", so a
    /// member can change from one to the other and keep its stored values.
    /// </summary>
    public override string Signature => $"[{element.Signature}]";

    public override object? Read(ValueReader from)
    {
        if (!from.Data.ReadBool()) return null;
        var values = new T[from.Data.ReadLength()];
        // An element that is null or doesn't fit T leaves the default in its place, so the others
        // keep their indices: a, null, c stays three elements long.
        for (int i = 0; i < values.Length; i++)
            if (element.Read(from) is T value) values[i] = value;
        return isArray ? values : new List<T>(values);
    }

    public override void Write(object? value, ValueWriter to)
    {
        to.Data.Write(value is not null);
        if (value is not IReadOnlyList<T> values) return;
        to.Data.WriteCount(values.Count);
        for (int i = 0; i < values.Count; i++) element.Write(values[i], to);
    }
}

internal sealed class TextFormat : ValueFormat
{
    public override string Signature => "text";

    public override object? Read(ValueReader from) => from.ReadText();

    public override void Write(object? value, ValueWriter to) => to.WriteText((string?)value);
}

/// <summary>Enumerations, stored as numbers. So the numbers of their members must not change.</summary>
internal sealed class EnumFormat(Type type) : ValueFormat
{
    /// <summary>
    /// The signature is the same for all enumerations, so replacing one by another isn't noticed,
    /// and the stored number is applied to the new type.
    /// </summary>
    public override string Signature => "enum";

    public override object Read(ValueReader from) => Enum.ToObject(type, from.Data.Read<long>());

    /// <summary>
    /// Widened to long whatever the underlying type, to match Read&lt;long&gt;. A byte
    /// enumeration's value 2 is stored as the long 2, and ToObject converts it back.
    /// </summary>
    public override void Write(object? value, ValueWriter to) =>
        to.Data.Write(Convert.ToInt64(value, System.Globalization.CultureInfo.InvariantCulture));
}

internal sealed class OptionalFormat(ValueFormat value) : ValueFormat
{
    public override string Signature => $"{value.Signature}?";

    public override object? Read(ValueReader from) => from.Data.ReadBool() ? value.Read(from) : null;

    /// <summary>
    /// A nullable value is boxed either as null or as its plain inner value, so the inner format
    /// never has to handle the nullable type.
    /// </summary>
    public override void Write(object? content, ValueWriter to)
    {
        to.Data.Write(content is not null);
        if (content is not null) value.Write(content, to);
    }
}

/// <summary>A reference to an object or component of the same tree, or to an asset.</summary>
internal sealed class ReferenceFormat(Type type) : ValueFormat
{
    /// <summary>
    /// The expected type isn't part of the signature, so a member changed from GameObject to a
    /// component type still reads its old references; Read then looks for the component.
    /// </summary>
    public override string Signature => "reference";

    /// <summary>Reads a reference. Where a component is expected, a reference to a game object returns its first matching component.</summary>
    public override object? Read(ValueReader from) => from.ReadReference() is var target && target is GameObject template && !type.IsInstanceOfType(template)
        ? template.GetComponent(type)
        : target;

    public override void Write(object? value, ValueWriter to) => to.WriteReference((EngineObject?)value);
}

/// <summary>A class, or a struct that contains references, stored member by member.</summary>
internal sealed class RecordFormat : ValueFormat
{
    /// <summary>
    /// Changes inside a record don't show here. They are matched member by member through the
    /// record's own schema, so one changed member doesn't discard the rest.
    /// </summary>
    public override string Signature => "record";

    public override object? Read(ValueReader from) => from.ReadRecord();

    /// <summary>
    /// The schema is that of the value's runtime type, not of the declared one, so an instance of a
    /// subclass is read back as that subclass.
    /// </summary>
    public override void Write(object? value, ValueWriter to) => to.WriteRecord(value);
}

internal sealed class CurveFormat : ValueFormat
{
    public override string Signature => "curve";

    public override object? Read(ValueReader from)
    {
        if (!from.Data.ReadBool()) return null;
        // Tuple elements are evaluated from left to right, so the first byte is the mode before
        // the curve, as in Write.
        var (before, after) = ((WrapMode)from.Data.ReadByte(), (WrapMode)from.Data.ReadByte());
        return new AnimationCurve(from.Data.ReadBlock<CurveKey>()) { PreWrap = before, PostWrap = after };
    }

    public override void Write(object? value, ValueWriter to)
    {
        to.Data.Write(value is not null);
        if (value is not AnimationCurve curve) return;
        to.Data.Write((byte)curve.PreWrap);
        to.Data.Write((byte)curve.PostWrap);
        // The keys are stored in the memory layout of CurveKey, which the signature "curve"
        // doesn't reflect. A change to its fields needs a new signature, or old data would be
        // misread.
        to.Data.WriteBlock<CurveKey>([.. curve.Keys]);
    }
}

internal sealed class GradientFormat : ValueFormat
{
    public override string Signature => "gradient";

    public override object? Read(ValueReader from)
    {
        if (!from.Data.ReadBool()) return null;
        var gradient = new Gradient();
        // Colours come before alphas, and each block has its own length, so the two may hold
        // different numbers of keys.
        foreach (var key in from.Data.ReadBlock<ColorKey>()) gradient.Colors.Add((key.Time, key.Color));
        foreach (var key in from.Data.ReadBlock<AlphaKey>()) gradient.Alphas.Add((key.Time, key.Alpha));
        return gradient;
    }

    public override void Write(object? value, ValueWriter to)
    {
        to.Data.Write(value is not null);
        if (value is not Gradient gradient) return;
        to.Data.WriteBlock<ColorKey>([.. gradient.Colors.Select(key => new ColorKey(key.Time, key.Color))]);
        to.Data.WriteBlock<AlphaKey>([.. gradient.Alphas.Select(key => new AlphaKey(key.Time, key.Alpha))]);
    }

    /// <summary>
    /// The fields and their order define the stored layout of a key, while the signature stays
    /// "gradient"; change both together. The same holds for AlphaKey.
    /// </summary>
    private readonly record struct ColorKey(float Time, Color Color);

    private readonly record struct AlphaKey(float Time, float Alpha);
}
