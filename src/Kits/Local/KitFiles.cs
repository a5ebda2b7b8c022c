using System.Text.Json;
using System.Text.Json.Nodes;

namespace Nimbrel.Local;

/// <summary>Reads the data files of the local kits: JSON with comments, read again for each request.</summary>
internal static class KitFiles
{
    /// <summary>Reads a file of the packaged folder "kits". Returns an empty object if it is missing or damaged.</summary>
    public static JsonObject Read(string name) => PackagedFiles.TryFind($"kits/{name}", out string? file) ? ReadFile(file) : [];

    /// <summary>Reads a file by its path, such as one that a kit has saved. Returns an empty object if it is missing or damaged.</summary>
    public static JsonObject ReadFile(string file)
    {
        if (!File.Exists(file)) return [];
        try
        {
            return Parse(File.ReadAllText(file));
        }
        catch (Exception exception) when (exception is JsonException or IOException or UnauthorizedAccessException)
        {
            Log.Error($"{file} can't be read: {exception.Message}");
            return [];
        }
    }

    public static JsonObject Parse(string json) => JsonNode.Parse(json, documentOptions: RelaxedJson.Form) as JsonObject ?? throw new JsonException("It is not a JSON object.");
}
