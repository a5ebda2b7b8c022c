using Engine.Maths;
using Scripting;

namespace KX.DevTools;

/// <summary>Formats values from scripts as text: tables in the syntax of Lua, and strings outside of tables without quotes.</summary>
internal static class LuaText
{
    /// <summary>The maximum number of fields of a table in the text; the others are replaced by "…".</summary>
    private const int MaxFields = 100;

    public static string Of(object? value) => value switch
    {
        null => "nil",
        bool flag => flag ? "true" : "false",
        float number => InvariantNumbers.Text(number),
        double number => InvariantNumbers.Text(number),
        LuaTable table => Of(table),
        LuaFunction => "function",
        _ => $"{value}",
    };

    /// <summary>Returns a text as a Lua string literal, with special characters escaped.</summary>
    public static string Quote(string text) => $"\"{text.Replace("\\", @"\\").Replace("\"", "\\\"").Replace("\n", @"\n").Replace("\r", @"\r")}\"";

    private static string Of(LuaTable table)
    {
        var fields = table.Pairs();
        string more = fields.Count > MaxFields ? ", …" : "";
        return $"{{ {string.Join(", ", fields.Take(MaxFields).Select(static (field, i) => KeyPrefix(field.Key, i + 1) + NestedValue(field.Value)))}{more} }}";
    }

    /// <summary>Returns the text before a field's value, such as "name = "; empty if the key is the field's position, as in lists.</summary>
    private static string KeyPrefix(object key, int index) => key is string name ? $"{name} = " : Of(key) == Of((double)index) ? "" : $"[{Of(key)}] = ";

    /// <summary>Formats a value within a table: strings in quotes, and tables as "{…}", since many contain references to their parents.</summary>
    private static string NestedValue(object? value) => value is LuaTable ? "{…}" : value is string text ? Quote(text) : Of(value);
}
