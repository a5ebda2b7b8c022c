using System.Text.Encodings.Web;
using System.Text.Json;

namespace KX.Manager;

/// <summary>Reads and writes the JSON files of the updaters.</summary>
internal static class UpdateJson
{
    private static readonly JsonSerializerOptions form = new() { IncludeFields = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>Deserializes a JSON text. Throws a <see cref="JsonException"/> when it is null, empty or invalid.</summary>
    public static T Read<T>(string? text) => JsonSerializer.Deserialize<T>(text ?? "", form) ?? throw new JsonException("The JSON text is empty.");

    /// <summary>Reads a list of files. Empty when it is missing or damaged.</summary>
    public static Dictionary<string, ResFilesInfo> ReadList(string path)
    {
        if (!File.Exists(path)) return [];
        try
        {
            var list = Read<Dictionary<string, ResFilesInfo>>(File.ReadAllText(path));
            // The entry about the list itself.
            list.Remove("");
            return list;
        }
        catch (JsonException exception)
        {
            Log.Error($"The list {path} is damaged, so its files are downloaded again: {exception.Message}");
            return [];
        }
    }

    /// <summary>Serializes a value, with fields in the order of their declaration and without spaces.</summary>
    public static string Write<T>(T value) => JsonSerializer.Serialize(value, form);

    /// <summary>Writes a file atomically: readers find the old content or the new.</summary>
    public static void Save<T>(string path, T value) => SafeFile.Write(path, JsonSerializer.SerializeToUtf8Bytes(value, form));
}
