using System.Text.Json;
using System.Text.Json.Serialization;
using Scripting;

namespace KX.Utility;

/// <summary>Writes a Lua table as JSON: as an array if its keys are the numbers from 1 to its length, else (or if empty) as an object.</summary>
internal sealed class LuaTableJson : JsonConverter<LuaTable>
{
    private const int MaxLevels = 64;

    public override LuaTable Read(ref Utf8JsonReader reader, Type typeToConvert, JsonSerializerOptions options) => throw new NotSupportedException("Reading Lua tables from JSON is not supported: scripts parse it themselves.");

    public override void Write(Utf8JsonWriter writer, LuaTable value, JsonSerializerOptions options)
    {
        // A table may contain itself.
        if (writer.CurrentDepth > MaxLevels) throw new JsonException("The table is nested too deeply.");
        int length = value.Length;
        var fields = value.Pairs();
        if (length > 0 && fields.TrueForAll(field => field.Key is long place && place >= 1 && place <= length))
        {
            writer.WriteStartArray();
            for (int i = 1; i <= length; i++) Write(writer, value.Get<object>(i), options);
            writer.WriteEndArray();
            return;
        }

        writer.WriteStartObject();
        foreach (var (key, inner) in fields)
        {
            writer.WritePropertyName(Convert.ToString(key, System.Globalization.CultureInfo.InvariantCulture)!);
            Write(writer, inner, options);
        }

        writer.WriteEndObject();
    }

    /// <summary>Writes a value from a Lua table as JSON. Functions, infinity and NaN become null, since JSON has none of them.</summary>
    private static void Write(Utf8JsonWriter writer, object? value, JsonSerializerOptions options) =>
        JsonSerializer.Serialize(writer, value is LuaFunction || (value is double number && !double.IsFinite(number)) ? null : value, options);
}
