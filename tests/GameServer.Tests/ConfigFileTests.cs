using System.Text.Json.Nodes;
using GameServer.Evenings;
using GameServer.Fights;

namespace GameServer.Tests;

public sealed class ConfigFileTests
{
    /// <summary>The configuration files with the functions that load them.</summary>
    private static readonly Dictionary<string, Action<string>> readers = new()
    {
        ["fights.json"] = static folder => CombatConfig.Load(folder),
        ["evening.json"] = static folder => EveningConfig.Load(folder),
        ["limits.json"] = static folder => Limits.Load(folder),
    };

    [Theory]
    [InlineData("fights.json", "people.brings", """{ "bread": 1 }""", "there is no loot bread.")]
    [InlineData("fights.json", "creatures.creeper.leaves", """{ "ambr": 1 }""", "there is no loot ambr; did you mean amber?")]
    [InlineData("fights.json", "creatures.creeper.skills", """["pounze"]""", "there is no skill pounze; did you mean pounce?")]
    [InlineData("fights.json", "creatures.creeper.homes", "[[166, 162], [174]]", "a place is [x, z], not 1 numbers.")]
    [InlineData("fights.json", "creatures.hulk.id", "305", "creatures.hulk has 305, too.", "swarms.mites.id")]
    [InlineData("fights.json", "skills.moths.id", "2", "skills.moths has 2, too.", "skills.mill_wheel.id")]
    [InlineData("fights.json", "creatures.hulk.id", "0", "0 stands for nothing.")]
    [InlineData("fights.json", "bag.most", "0", "a place has to hold something.")]
    [InlineData("fights.json", "finds.chest.holds", "[]", "it has to hold something.")]
    [InlineData("fights.json", "finds.chest.holds", """["moon_glas"]""", "there is no loot moon_glas; did you mean moon_glass?")]
    [InlineData("evening.json", "opens", "9", "9 lanterns can't burn where there are 8.")]
    [InlineData("limits.json", "mostPlayers", "0", "it has to be 1 or more, not 0.")]
    [InlineData("limits.json", "mostConnections", "50", "100 play at once, so it has to be 100 or more, not 50.")]
    [InlineData("limits.json", "longestMessage", "2000000000", "games send 1048576 at most, not 2000000000.")]
    [InlineData("limits.json", "secondsPerLine", "-2", "it has to be 0.1 or more, not -2.")]
    public void A_validation_error_names_its_place_in_the_file(string file, string place, string value, string mistake, string? toldAt = null) =>
        Assert.Equal($"{file}: {toldAt ?? place}: {mistake}", Refuse(file, (place, value)));

    [Fact]
    public void All_validation_errors_are_reported_together_and_syntax_errors_with_their_line()
    {
        Assert.Equal(2, Refuse("fights.json", ("people.brings", """{ "bread": 1 }"""), ("creatures.keeper.skills", """["slap"]""")).Split('\n').Length);
        Assert.StartsWith("fights.json: line 1: skills.moths.after: ", Refuse("fights.json", ("skills.moths.after", "\"soon\"")));
    }

    /// <summary>Changes values of a valid file, and returns the error message of loading it.</summary>
    private static string Refuse(string file, params ReadOnlySpan<(string Place, string Value)> changes)
    {
        using var folder = new TemporaryFolder();
        var numbers = JsonNode.Parse(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, file)), documentOptions: new() { CommentHandling = System.Text.Json.JsonCommentHandling.Skip })!;
        foreach (var (place, value) in changes)
        {
            string[] names = place.Split('.');
            names[..^1].Aggregate(numbers, static (node, name) => node[name]!)[names[^1]] = JsonNode.Parse(value);
        }

        folder.Write(file, numbers.ToJsonString());
        return Assert.Throws<InvalidDataException>(() => readers[file](folder.Path)).Message;
    }
}
