using System.Text.Encodings.Web;
using System.Text.Json;

namespace KX.Manager;

/// <summary>The files of the updaters: objects by the names of their fields, in that order and without spaces.</summary>
internal static class UpdateJson
{
    private static readonly JsonSerializerOptions form = new() { IncludeFields = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping };

    /// <summary>Throws a <see cref="JsonException"/> for a text that holds nothing of the kind.</summary>
    public static T Read<T>(string? text) => JsonSerializer.Deserialize<T>(text ?? "", form) ?? throw new JsonException("It is empty.");

    /// <summary>Reads a list of files, without what it says of itself. A damaged one is told, and like a missing one it is empty.</summary>
    public static Dictionary<string, ResFilesInfo> ReadList(string path)
    {
        if (!File.Exists(path)) return [];
        try
        {
            var list = Read<Dictionary<string, ResFilesInfo>>(File.ReadAllText(path));
            list.Remove("");
            return list;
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
}
