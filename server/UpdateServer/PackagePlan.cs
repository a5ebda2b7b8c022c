using System.Text.Json;

namespace UpdateServer;

/// <summary>Says what players get when: "packages.json" of a packed game.</summary>
public sealed class PackagePlan
{
    private static readonly JsonSerializerOptions asWritten = new()
    {
        PropertyNameCaseInsensitive = true,
        ReadCommentHandling = JsonCommentHandling.Skip,
        AllowTrailingCommas = true,
    };

    /// <summary>The beginnings of the names in each sub-package.</summary>
    public string[][] Later { get; init; } = [];

    /// <summary>The beginnings of what only makers use.</summary>
    public string[] Makers { get; init; } = [];

    public static PackagePlan Read(string game)
    {
        string file = Path.Combine(game, "packages.json");
        return File.Exists(file) ? JsonSerializer.Deserialize<PackagePlan>(File.ReadAllText(file), asWritten)! : new PackagePlan();
    }

    public bool IsForPlayers(string name) => !IsAmong(Makers, name);

    /// <summary>The sub-package that a bundle comes with, from 1; 0 for the package itself.</summary>
    public int GroupOf(string name) => Array.FindIndex(Later, group => IsAmong(group, name)) + 1;

    private static bool IsAmong(string[] beginnings, string name) => Array.Exists(beginnings, beginning => name.StartsWith(beginning, StringComparison.OrdinalIgnoreCase));
}
