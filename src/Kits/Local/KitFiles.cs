using System.Text.Json;
using System.Text.Json.Nodes;

namespace Nimbrel.Local;

/// <summary>The files from which the local stand-ins answer: JSON with comments, read afresh for every question.</summary>
internal static class KitFiles
{
    /// <summary>An empty object when the file is missing or damaged.</summary>
    public static JsonObject Read(string name) => PackagedFiles.TryFind($"kits/{name}", out string? file) ? ReadFile(file) : [];

    /// <summary>The same for a file of the player's own.</summary>
    public static JsonObject ReadFile(string file)
    {
        if (!File.Exists(file)) return [];
        try
        {
            return Parse(File.ReadAllText(file));
        }
        catch (Exception exception) when (exception is JsonException or IOException or InvalidOperationException)
        {
            Log.Error($"{file} can't be read: {exception.Message}");
            return [];
        }
    }

    public static JsonObject Parse(string json) => JsonNode.Parse(json, documentOptions: RelaxedJson.Form)!.AsObject();
}
