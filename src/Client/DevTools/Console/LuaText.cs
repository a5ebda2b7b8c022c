using Engine.Maths;
using Scripting;

namespace KX.DevTools;

/// <summary>Writes values as Lua would.</summary>
internal static class LuaText
{
    /// <summary>A table shows so many of its fields.</summary>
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

    /// <summary>A text as a script has it, whatever is in it.</summary>
    public static string Quote(string text) => $"\"{text.Replace("\\", @"\\").Replace("\"", "\\\"").Replace("\n", @"\n").Replace("\r", @"\r")}\"";

    private static string Of(LuaTable table)
    {
        var fields = table.Pairs();
        string more = fields.Count > MaxFields ? ", …" : "";
        return $"{{ {string.Join(", ", fields.Take(MaxFields).Select(static (field, i) => Key(field.Key, i + 1) + Inner(field.Value)))}{more} }}";
    }

    /// <summary>Lists need no numbers.</summary>
    private static string Key(object key, int place) => key is string name ? $"{name} = " : Of(key) == Of((double)place) ? "" : $"[{Of(key)}] = ";

    /// <summary>What is in a table within a table is another question: many lead back to where they are in.</summary>
    private static string Inner(object? value) => value is LuaTable ? "{…}" : value is string text ? Quote(text) : Of(value);
}
