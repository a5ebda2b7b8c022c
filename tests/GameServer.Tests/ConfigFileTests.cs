/*
 * Puts invalid values into valid configuration files and checks the message with which loading
 * them fails. LoadInvalid reads a file from the program's folder, replaces values by their paths,
 * writes the result to a temporary folder and passes that to the entry of readers for this file.
 * An error consists of the file name, the path of the value and the reason.
 */
using System.Text.Json.Nodes;
using GameServer.Evenings;
using GameServer.Fights;

namespace GameServer.Tests;

public sealed class ConfigFileTests
{
    /// <summary>For each configuration file the function that loads it from a folder.</summary>
    private static readonly Dictionary<string, Action<string>> readers = new()
    {
        ["fights.json"] = static folder => CombatConfig.Load(folder),
        ["evening.json"] = static folder => EveningConfig.Load(folder),
        ["limits.json"] = static folder => Limits.Load(folder),
    };

    /// <summary>
    /// The value is JSON text, so strings need their own quotes. A duplicate id is reported at the
    /// second place that has it, which is why reportedAt can differ from the changed place:
    /// creatures.hulk.id becomes 305, and the error names swarms.mites.id.
    /// </summary>
    [Theory]
    [InlineData("fights.json", "players.startingItems", """{ "bread": 1 }""", "there is no item bread.")]
    [InlineData("fights.json", "creatures.creeper.loot", """{ "ambr": 1 }""", "there is no item ambr; did you mean amber?")]
    [InlineData("fights.json", "creatures.creeper.skills", """["pounze"]""", "there is no skill pounze; did you mean pounce?")]
    [InlineData("fights.json", "creatures.creeper.spawnPoints", "[[166, 162], [174]]", "a position is [x, z], not 1 numbers.")]
    [InlineData("fights.json", "creatures.hulk.id", "305", "305 is already the id of creatures.hulk.", "swarms.mites.id")]
    [InlineData("fights.json", "skills.moths.id", "2", "2 is already the id of skills.moths.", "skills.mill_wheel.id")]
    [InlineData("fights.json", "creatures.hulk.id", "0", "0 is not a valid id.")]
    [InlineData("fights.json", "bag.stackSize", "0", "it has to be 1 or more.")]
    [InlineData("fights.json", "chests.chest.items", "[]", "it needs at least one item.")]
    [InlineData("fights.json", "chests.chest.items", """["moon_glas"]""", "there is no item moon_glas; did you mean moon_glass?")]
    [InlineData("evening.json", "lanternsToOpen", "9", "9 is more than the number of lanterns, 8.")]
    [InlineData("limits.json", "maxPlayers", "0", "it has to be 1 or more, not 0.")]
    [InlineData("limits.json", "maxConnections", "50", "it can't be less than maxPlayers, 100.")]
    [InlineData("limits.json", "maxMessageLength", "2000000000", "it can't exceed 1048576, the maximum of clients.")]
    [InlineData("limits.json", "secondsPerChatLine", "-2", "it has to be 0.1 or more, not -2.")]
    public void Invalid_configuration_values_are_reported_with_their_path_in_the_file(string file, string place, string value, string error, string? reportedAt = null) =>
        Assert.Equal($"{file}: {reportedAt ?? place}: {error}", LoadInvalid(file, (place, value)));

    [Fact]
    public void An_invalid_file_is_reported_with_all_validation_errors_or_the_line_of_the_JSON_error()
    {
        // Both errors have to be in one message, so validation can't stop at the first.
        Assert.Equal(2, LoadInvalid("fights.json", ("players.startingItems", """{ "bread": 1 }"""), ("creatures.keeper.skills", """["slap"]""")).Split('\n').Length);
        Assert.StartsWith("fights.json: line 1: skills.moths.hitDelay: ", LoadInvalid("fights.json", ("skills.moths.hitDelay", "\"soon\"")));
    }

    /// <summary>Changes values of a valid file, each by its path in the JSON, and returns the error message of loading it.</summary>
    private static string LoadInvalid(string file, params ReadOnlySpan<(string Place, string Value)> changes)
    {
        using var folder = new TemporaryFolder();
        // Comments have to be skipped explicitly, because the parser rejects them by default.
        var config = JsonNode.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, file)), documentOptions: new() { CommentHandling = System.Text.Json.JsonCommentHandling.Skip })!;
        foreach (var (place, value) in changes)
        {
            string[] names = place.Split('.');
            // Walks down to the parent of the last name and sets the value there. For
            // creatures.creeper.loot, that is the node creatures.creeper. The names before the
            // last have to exist in the file.
            names[..^1].Aggregate(config, static (node, name) => node[name]!)[names[^1]] = JsonNode.Parse(value);
        }

        folder.Write(file, config.ToJsonString());
        return Assert.Throws<InvalidDataException>(() => readers[file](folder.Path)).Message;
    }
}
