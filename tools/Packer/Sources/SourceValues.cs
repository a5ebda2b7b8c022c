using System.Globalization;
using System.Text.Json;
using Engine.Physics;

namespace Packer.Sources;

/// <summary>Converts JSON to values of stored members. Errors are reported, and the rest is still read.</summary>
/// <param name="findPart">Finds an object or component of the same template or scene by its path. Null if values can refer only to files.</param>
internal sealed class SourceValues(Source source, Func<string, Type, EngineObject?>? findPart = null)
{
    /// <summary>Reads the values of a component, data asset, record or recipe.</summary>
    /// <param name="others">Other fields of the JSON object, which are no values.</param>
    public Dictionary<StoredMember, object?> ReadMembers(JsonElement json, Type type, params ReadOnlySpan<string> others)
    {
        var values = new Dictionary<StoredMember, object?>();
        if (json.ValueKind != JsonValueKind.Object)
        {
            source.Report($"the values of {type.Name} must be a JSON object, in braces.");
            return values;
        }

        var model = TypeModel.Of(type);
        foreach (var field in json.EnumerateObject())
        {
            if (others.Contains(field.Name)) continue;
            source.Enter(field.Name);
            if (FindMember(model, field.Name) is not { } member)
                source.Report($"{type.Name} has no such field{NearestName.Hint(field.Name, model.Members.Select(static member => member.Name))}");
            else if (TryRead(field.Value, member.Type, out object? value))
                values[member] = value;
            source.Leave();
        }

        return values;
    }

    /// <summary>Converts JSON to a value of a type. Returns false when it or a part of it is invalid, which is reported.</summary>
    public bool TryRead(JsonElement json, Type type, out object? value)
    {
        int known = source.ErrorCount;
        try
        {
            value = Read(json, type);
            return source.ErrorCount == known;
        }
        catch (Exception exception) when (exception is FormatException or InvalidOperationException or OverflowException or ArgumentException
            or KeyNotFoundException or IndexOutOfRangeException)
        {
            source.Report(exception is WrongValueException ? exception.Message : $"{json.GetRawText()} is no {Describe(type)}.");
            value = null;
            return false;
        }
    }

    public bool TryRead<T>(JsonElement json, out T? value)
    {
        bool fits = TryRead(json, typeof(T), out object? read);
        value = fits ? (T?)read : default;
        return fits;
    }

    private object? Read(JsonElement json, Type type)
    {
        if (json.ValueKind == JsonValueKind.Null) return !type.IsValueType || Nullable.GetUnderlyingType(type) is not null ? null : throw new FormatException();
        if (Nullable.GetUnderlyingType(type) is { } optional) return Read(json, optional);
        if (type == typeof(string)) return json.GetString();
        if (type == typeof(bool)) return json.GetBoolean();
        if (type.IsEnum) return ReadEnum(json, type);
        if (type == typeof(float)) return MathsValues.ReadNumber(json);
        if (type.IsPrimitive) return Convert.ChangeType(json.GetDecimal(), type, CultureInfo.InvariantCulture);
        if (type == typeof(LayerMask)) return ReadMask(json);
        if (StoredTypes.ElementOf(type) is { } element) return ReadList(json, type, element);
        if (StoredTypes.IsReference(type)) return ReadReference(json, type);
        return MathsValues.Read(json, type) ?? ReadRecord(json, type);
    }

    /// <summary>Reads an enumeration: a name, a number, or a list of names whose flags are combined.</summary>
    private static object ReadEnum(JsonElement json, Type type)
    {
        if (json.ValueKind == JsonValueKind.Number) return Enum.ToObject(type, json.GetInt64());
        string names = json.ValueKind == JsonValueKind.Array ? string.Join(',', json.EnumerateArray()) : json.GetString()!;
        return Enum.TryParse(type, names, ignoreCase: true, out object? value)
            ? value
            : throw new WrongValueException($"{type.Name} has no {names}; it has {string.Join(", ", Enum.GetNames(type))}.");
    }

    /// <summary>Reads a layer mask: "all", one layer by name or number, or a list of layers.</summary>
    private LayerMask ReadMask(JsonElement json) => json.ValueKind switch
    {
        JsonValueKind.String when json.ValueEquals("all") => LayerMask.All,
        JsonValueKind.Array => LayerMask.Of([.. json.EnumerateArray().Select(source.ReadLayer)]),
        _ => LayerMask.Of(source.ReadLayer(json)),
    };

    private object ReadList(JsonElement json, Type type, Type element)
    {
        var values = Array.CreateInstance(element, json.GetArrayLength());
        int index = 0;
        foreach (var item in json.EnumerateArray())
        {
            source.Enter($"[{index}]");
            if (TryRead(item, element, out object? value)) values.SetValue(value, index);
            source.Leave();
            index++;
        }

        return type.IsArray ? values : Activator.CreateInstance(type, values)!;
    }

    private object ReadRecord(JsonElement json, Type type)
    {
        if (!type.IsValueType && type.GetConstructor(Type.EmptyTypes) is null)
            throw new WrongValueException($"{type.Name} can't be stored: it has no constructor without arguments.");
        object record = Activator.CreateInstance(type)!;
        foreach (var (member, value) in ReadMembers(json, type)) member.SetValue(record, value);
        return record;
    }

    /// <summary>Reads a reference: the path of an object in the same template or scene, or of a file; or an inline asset.</summary>
    private EngineObject? ReadReference(JsonElement json, Type type)
    {
        if (type == typeof(CollisionMesh)) return source.MakeCollision(json);
        if (json.ValueKind == JsonValueKind.Object) return source.Make(json, type);
        string path = json.GetString()!;
        bool isPart = typeof(Component).IsAssignableFrom(type) || type == typeof(GameObject);
        if (!isPart || path.Contains(':') || SourceKinds.Find(path) is not null) return source.LinkTo(path, type);
        return findPart?.Invoke(path, type) ?? throw new WrongValueException($"there is no {type.Name} at \"{path}\".");
    }

    private static StoredMember? FindMember(TypeModel model, string name) =>
        model.Find(name) ?? model.Members.FirstOrDefault(member => member.Name.Equals(name, StringComparison.OrdinalIgnoreCase));

    private static string Describe(Type type) => type switch
    {
        { IsPrimitive: true } => type == typeof(bool) ? "true or false" : "number that fits",
        _ when type == typeof(string) => "text",
        _ when StoredTypes.ElementOf(type) is { } element => $"list of {element.Name}",
        _ when StoredTypes.IsReference(type) => $"path of a {type.Name}",
        _ => type.Name,
    };
}

/// <summary>An invalid value in a source file. The message is reported in place of a general one.</summary>
internal sealed class WrongValueException(string message) : FormatException(message);
