using System.Text.Json;
using System.Text.Json.Serialization;

namespace GameServer;

/// <summary>Reads configuration files (JSON with comments) and validates them.</summary>
internal static class ConfigFile
{
    private static readonly JsonSerializerOptions format = new(JsonSerializerDefaults.Web)
    {
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
        AllowDuplicateProperties = false,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        RespectRequiredConstructorParameters = true,
        RespectNullableAnnotations = true,
    };

    /// <summary>Loads and validates a configuration file.</summary>
    /// <param name="folder">The folder of the file; null for the folder of the server program.</param>
    /// <param name="check">Adds an error for each problem that the JSON format doesn't exclude, such as an unknown name; null for no check.</param>
    /// <exception cref="InvalidDataException">
    /// The message has the first syntax error with its line, or else all validation errors with their paths in the file.
    /// </exception>
    public static T Load<T>(string? folder, string name, Action<T, ConfigErrors>? check = null)
    {
        using var file = File.OpenRead(Path.Combine(folder ?? AppContext.BaseDirectory, name));
        T config;
        try
        {
            config = JsonSerializer.Deserialize<T>(file, format)!;
        }
        catch (JsonException exception)
        {
            string place = exception.Path?.TrimStart('$', '.') is { Length: > 0 } path ? $"{path}: " : "";
            throw new InvalidDataException($"{name}: line {exception.LineNumber + 1}: {place}{exception.Message.Split(" Path:")[0].Split(" LineNumber:")[0]}");
        }

        var errors = new ConfigErrors(name);
        check?.Invoke(config, errors);
        errors.ThrowIfAny();
        return config;
    }
}
