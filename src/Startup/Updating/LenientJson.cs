using System.Globalization;
using System.Text.Json;

namespace Startup;

/// <summary>
/// Reads hand-written JSON into the public fields of an object. Numbers, strings and booleans are converted to each other. An invalid value
/// is logged, and leaves its field as it is.
/// </summary>
public static class LenientJson
{
    /// <summary>Creates an object from JSON text. Throws a <see cref="JsonException"/> when the text is invalid, or not a JSON object.</summary>
    public static T Read<T>(string text) where T : new()
    {
        var result = new T();
        using var document = JsonDocument.Parse(text, RelaxedJson.Form);
        if (document.RootElement.ValueKind != JsonValueKind.Object) throw new JsonException("The text is not a JSON object.");
        foreach (var setting in document.RootElement.EnumerateObject())
        {
            if (typeof(T).GetField(setting.Name) is not { IsStatic: false } field) continue;
            if (Convert(setting.Value, field.FieldType) is { } value) field.SetValue(result, value);
            else if (setting.Value.ValueKind != JsonValueKind.Null) Log.Warning($"The setting {setting.Name} is ignored: {setting.Value} is not a valid value.");
        }

        return result;
    }

    private static object? Convert(JsonElement value, Type type)
    {
        if (value.ValueKind is JsonValueKind.Null or JsonValueKind.Object or JsonValueKind.Array) return null;
        string text = value.ToString().Trim();
        if (type == typeof(string)) return text;
        double? number = bool.TryParse(text, out bool flag) ? (flag ? 1 : 0) : double.TryParse(text, CultureInfo.InvariantCulture, out double parsed) ? parsed : null;
        if (type == typeof(bool)) return number is null ? null : number != 0;
        return number is >= int.MinValue and <= int.MaxValue ? (int)number : null;
    }
}
