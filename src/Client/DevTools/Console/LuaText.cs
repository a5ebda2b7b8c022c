using Engine.Maths;
using Scripting;

namespace KX.DevTools;

/// <summary>Formats values in the syntax of Lua.</summary>
internal static class LuaText
{
    /// <summary>The maximum number of fields of a table that are shown.</summary>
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
        return $"{{ {string.Join(", ", fields.Take(MaxFields).Select(static (field, i) => Key(field.Key, i + 1) + Inner(field.Value)))}{more} }}";
    }

    /// <summary>Returns the key of a field as text; nothing for the elements of a list.</summary>
    private static string Key(object key, int index) => key is string name ? $"{name} = " : Of(key) == Of((double)index) ? "" : $"[{Of(key)}] = ";

    /// <summary>Formats a value within a table. Nested tables are abbreviated, since many contain references to their parents.</summary>
    private static string Inner(object? value) => value is LuaTable ? "{…}" : value is string text ? Quote(text) : Of(value);
}
