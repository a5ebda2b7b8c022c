/*
 * Turns parsed JSON into Lua source by walking the elements recursively. The public Write parses
 * and starts the script with "return ", the overload for elements writes tables and plain values,
 * and the overload for text quotes both strings and field names.
 */
using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Packer.Packing;

/// <summary>Converts a JSON file to a Lua script that returns its content as a table, so that scripts and other programs share one configuration.</summary>
internal static class TableScript
{
    public const string SourceExtension = ".json";
    public const string PackedExtension = ".lua";

    /// <summary>Returns a Lua script with the content of a JSON file.</summary>
    /// <exception cref="JsonException">The file has a syntax error.</exception>
    public static byte[] Write(ReadOnlyMemory<byte> json)
    {
        using var document = JsonDocument.Parse(json, RelaxedJson.Form);
        var script = new StringBuilder("return ");
        Write(script, document.RootElement);
        // The elements read from the document, so the script has to be complete before the
        // document is disposed.
        return Encoding.UTF8.GetBytes(script.ToString());
    }

    private static void Write(StringBuilder script, JsonElement value)
    {
        switch (value.ValueKind)
        {
            // Names go in brackets and quotes, so that a Lua keyword works as well: {"end":1}
            // becomes {["end"]=1,}. Lua accepts the comma behind the last entry.
            case JsonValueKind.Object:
                script.Append('{');
                foreach (var field in value.EnumerateObject())
                {
                    script.Append('[');
                    Write(script, field.Name);
                    script.Append("]=");
                    Write(script, field.Value);
                    script.Append(',');
                }

                script.Append('}');
                break;
            // Items get their index from their position, counted from 1 in Lua.
            case JsonValueKind.Array:
                script.Append('{');
                foreach (var item in value.EnumerateArray())
                {
                    Write(script, item);
                    script.Append(',');
                }

                script.Append('}');
                break;
            case JsonValueKind.String:
                Write(script, value.GetString()!);
                break;
            default:
                // Numbers, true and false are spelled alike in both languages. A null field is
                // absent from the Lua table.
                script.Append(value.ValueKind == JsonValueKind.Null ? "nil" : value.GetRawText());
                break;
        }
    }

    private static void Write(StringBuilder script, string text)
    {
        script.Append('"');
        foreach (char letter in text)
        {
            if (char.IsControl(letter)) script.Append(CultureInfo.InvariantCulture, $"\\u{{{(int)letter:x}}}");
            else script.Append(letter is '"' or '\\' ? "\\" : "").Append(letter);
        }

        script.Append('"');
    }
}
