using System.Text.Json;
using System.Text.Json.Serialization;

namespace GameServer;

/// <summary>Reads what server and scripts both know. Those files lie beside the server, too.</summary>
internal static class NumberFile
{
    private static readonly JsonSerializerOptions format = new(JsonSerializerDefaults.Web)
    {
        ReadCommentHandling = JsonCommentHandling.Skip,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
        RespectRequiredConstructorParameters = true,
    };

    /// <exception cref="JsonException">A number is missing, or nobody knows it.</exception>
    public static T Load<T>(string? folder, string name)
    {
        using var file = File.OpenRead(Path.Combine(folder ?? AppContext.BaseDirectory, name));
        return JsonSerializer.Deserialize<T>(file, format)!;
    }
}
