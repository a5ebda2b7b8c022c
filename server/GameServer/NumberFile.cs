using System.Text.Json;
using System.Text.Json.Serialization;

namespace GameServer;

/// <summary>Reads files of numbers.</summary>
internal static class NumberFile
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

    /// <param name="folder">Null for the numbers that lie beside the server.</param>
    /// <param name="check">Finds what the form alone doesn't tell.</param>
    /// <exception cref="InvalidDataException">Something in the file is wrong. The message names the file, and each place in it.</exception>
    public static T Load<T>(string? folder, string name, Action<T, NumberMistakes>? check = null)
    {
        using var file = File.OpenRead(Path.Combine(folder ?? AppContext.BaseDirectory, name));
        T numbers;
        try
        {
            numbers = JsonSerializer.Deserialize<T>(file, format)!;
        }
        catch (JsonException exception)
        {
            string place = exception.Path?.TrimStart('$', '.') is { Length: > 0 } path ? $"{path}: " : "";
            throw new InvalidDataException($"{name}: line {exception.LineNumber + 1}: {place}{exception.Message.Split(" Path:")[0].Split(" LineNumber:")[0]}");
        }

        var mistakes = new NumberMistakes(name);
        check?.Invoke(numbers, mistakes);
        mistakes.ThrowIfAny();
        return numbers;
    }
}
