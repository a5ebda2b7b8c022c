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

    /// <param name="folder">Null for the server's own folder.</param>
    /// <param name="check">Validates what the format alone doesn't ensure.</param>
    /// <exception cref="InvalidDataException">The file is invalid. The message lists all errors with their places in the file.</exception>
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
