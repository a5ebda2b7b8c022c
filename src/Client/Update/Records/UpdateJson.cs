using System.Globalization;
using System.Text.Encodings.Web;
using System.Text.Json;

namespace KX.Manager;

/// <summary>The files of the updaters: objects by the names of their fields, in that order and without spaces.</summary>
internal static class UpdateJson
{
    private static readonly JsonSerializerOptions form = new() { IncludeFields = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>Throws a <see cref="JsonException"/> for a text that holds nothing of the kind.</summary>
    public static T Read<T>(string? text) => JsonSerializer.Deserialize<T>(text ?? "", form) ?? throw new JsonException("It is empty.");

    /// <summary>Reads what people write by hand. Numbers, texts and flags stand for each other, and what can't be used leaves its field as it is.</summary>
    public static T ReadLeniently<T>(string text) where T : new()
    {
        var result = new T();
        using var document = JsonDocument.Parse(text, new JsonDocumentOptions { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true });
        if (document.RootElement.ValueKind != JsonValueKind.Object) throw new JsonException("It holds no settings.");
        foreach (var setting in document.RootElement.EnumerateObject())
        {
            if (typeof(T).GetField(setting.Name) is not { IsStatic: false } field) continue;
            if (Convert(setting.Value, field.FieldType) is { } value) field.SetValue(result, value);
            else if (setting.Value.ValueKind != JsonValueKind.Null) Log.Warning($"The setting {setting.Name} is left out: {setting.Value} can't be used.");
        }

        return result;
    }

    /// <summary>Reads a list of files. A damaged one is told, and like a missing one it is empty.</summary>
    public static Dictionary<string, ResFilesInfo> ReadList(string path)
    {
        if (!File.Exists(path)) return [];
        try
        {
            return Read<Dictionary<string, ResFilesInfo>>(File.ReadAllText(path));
        }
        catch (JsonException exception)
        {
            Log.Error($"The list {path} is damaged, so its files are fetched again: {exception.Message}");
            return [];
        }
    }

    public static string Write<T>(T value) => JsonSerializer.Serialize(value, form);

    /// <summary>Whoever reads the file finds the old content or the new one.</summary>
    public static void Save<T>(string path, T value) => SafeFile.Write(path, JsonSerializer.SerializeToUtf8Bytes(value, form));

    private static object? Convert(JsonElement value, Type type)
    {
        if (value.ValueKind is JsonValueKind.Null or JsonValueKind.Object or JsonValueKind.Array) return null;
        string text = value.ToString();
        if (type == typeof(string)) return text;
        double? number = bool.TryParse(text, out bool flag) ? (flag ? 1 : 0) : double.TryParse(text, CultureInfo.InvariantCulture, out double parsed) ? parsed : null;
        if (type == typeof(bool)) return number is null ? null : number != 0;
        return number is >= int.MinValue and <= int.MaxValue ? (int)number : null;
    }
}
