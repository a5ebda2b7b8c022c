/*
 * Translates between records and JSON, using a field list that reflection builds once per record
 * type and a shared cache keeps. Only public properties with a WireAttribute take part. When
 * JsonSerializable fills a record, each field found in the JSON is converted and set, and nested
 * records are created and filled by the same path. Writing walks the same list in the other
 * direction and recurses into nested records and lists.
 */
using System.Collections;
using System.Collections.Concurrent;
using System.Globalization;
using System.Reflection;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Nimbrel.Vantkit;

/// <summary>The serialized properties of a record type in the order of their declaration, those of its base class first.</summary>
public sealed class JsonInfo
{
    /// <summary>
    /// Two threads may build the same entry at once, but only one is stored. That is harmless,
    /// since an entry doesn't change once built.
    /// </summary>
    private static readonly ConcurrentDictionary<Type, JsonInfo> known = [];

    private readonly Field[] fields;

    /// <summary>
    /// The sort is stable, so it only moves base class properties forward and keeps the reflection
    /// order within a class. Each marked property needs a getter and a setter, because JsonProperty
    /// makes a delegate from both.
    /// </summary>
    private JsonInfo(Type type) => fields =
    [
        .. type.GetProperties()
            .Select(static property => (property, wire: property.GetCustomAttribute<WireAttribute>()))
            .Where(static pair => pair.wire is not null)
            .OrderBy(static pair => DepthOf(pair.property.DeclaringType!))
            .Select(static pair => new Field(pair.property, pair.wire!.Key)),
    ];

    /// <summary>Returns the properties of a record's type. Thread-safe.</summary>
    public static JsonInfo GetInfo(JsonSerializable record) => GetInfo(record.GetType());

    /// <summary>Looks up the properties of all record types in advance, since the kit's first answers may arrive during play.</summary>
    internal static void PrepareAll()
    {
        // Fills the same cache that normal lookups use, so an answer that arrives meanwhile
        // needn't wait for the loop to end.
        foreach (var type in typeof(JsonInfo).Assembly.GetTypes())
            if (type.IsSubclassOf(typeof(JsonSerializable))) GetInfo(type);
    }

    /// <summary>Creates a record of a type from a JSON object. Returns null for any other JSON value.</summary>
    public static JsonSerializable? InstantiateType(Type type, JsonElement value)
    {
        if (value.ValueKind != JsonValueKind.Object) return null;
        // Needs a public constructor without parameters on the record type, and throws otherwise.
        var record = (JsonSerializable)Activator.CreateInstance(type)!;
        record.Fill(value);
        return record;
    }

    internal void Read(JsonElement json, JsonSerializable into)
    {
        // A key missing from the JSON leaves the property as it was. If a conversion throws, the
        // fields before it stay set.
        foreach (var field in fields)
            if (json.TryGetProperty(field.Key, out var value)) field.Read(value, into);
    }

    internal JsonObject Write(JsonSerializable record, bool withWireKeys)
    {
        var json = new JsonObject();
        // Null properties are left out instead of being written as null. Nested records get the
        // same choice of names.
        foreach (var field in fields)
            if (field.Get(record) is { } value)
                json[withWireKeys ? field.Key : field.Name] = NodeOf(value, withWireKeys);
        return json;
    }

    private static JsonInfo GetInfo(Type type) => known.GetOrAdd(type, static type => new JsonInfo(type));

    /// <summary>
    /// The string case must stay above the IEnumerable case, since a string is also a sequence and
    /// would become an array of characters.
    /// </summary>
    private static JsonNode? NodeOf(object value, bool withWireKeys) => value switch
    {
        JsonSerializable record => GetInfo(record).Write(record, withWireKeys),
        string text => text,
        int number => number,
        long number => number,
        float number => number,
        double number => number,
        bool flag => flag,
        IEnumerable items => new JsonArray([.. items.Cast<object>().Select(item => NodeOf(item, withWireKeys))]),
        _ => JsonValue.Create(value),
    };

    /// <summary>
    /// Counts the base classes: 0 for object, 1 for JsonSerializable, 2 for a record derived
    /// directly from it, 3 for a record derived from that one.
    /// </summary>
    private static int DepthOf(Type type) => type.BaseType is { } parent ? 1 + DepthOf(parent) : 0;

    private sealed record Field(PropertyInfo Property, string Key)
    {
        /// <summary>
        /// The item type if the property is a list, otherwise null. Any generic property type is
        /// taken for a list, so List&lt;int&gt; gives int.
        /// </summary>
        private readonly Type? element = Property.PropertyType.IsGenericType ? Property.PropertyType.GetGenericArguments()[0] : null;
        private readonly JsonProperty access = JsonProperty.Of(Property);

        public string Name => Property.Name;

        public object? Get(JsonSerializable record) => access.Get(record);

        public void Read(JsonElement value, JsonSerializable into)
        {
            // Single values are overwritten, and a nested record is replaced, not merged. A list
            // is set only while it is null and the JSON holds an array.
            if (element is null) access.Set(into, Convert(value, Property.PropertyType));
            else if (value.ValueKind == JsonValueKind.Array && Get(into) is null) access.Set(into, ListOf(value, element));
        }

        private IList ListOf(JsonElement array, Type element)
        {
            // The property must be declared as a concrete type that implements IList, such as
            // List<T>, because an interface can't be instantiated.
            var list = (IList)Activator.CreateInstance(Property.PropertyType)!;
            // Items that convert to null are skipped: ["a", null, "b"] gives a list of two
            // strings.
            foreach (var item in array.EnumerateArray())
                if (Convert(item, element) is { } one) list.Add(one);
            return list;
        }

        /// <summary>Converts a JSON value to a property's type, or throws. The kit is lax: a number may arrive as a string or boolean.</summary>
        private static object? Convert(JsonElement value, Type type) => type.IsSubclassOf(typeof(JsonSerializable))
            ? InstantiateType(type, value)
            : System.Convert.ChangeType(PlainValueOf(value), type, CultureInfo.InvariantCulture);

        /// <summary>
        /// Unwraps the value so that ChangeType can adapt it: for an int property, "12" gives 12
        /// and true gives 1. Objects and arrays become their raw JSON text, which a string property
        /// can hold.
        /// </summary>
        private static object? PlainValueOf(JsonElement value) => value.ValueKind switch
        {
            JsonValueKind.Null => null,
            JsonValueKind.True => true,
            JsonValueKind.False => false,
            JsonValueKind.String => value.GetString(),
            JsonValueKind.Number => value.TryGetInt64(out long whole) ? whole : value.GetDouble(),
            _ => value.GetRawText(),
        };
    }
}
