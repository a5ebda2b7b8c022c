/*
 * Checks the two rules for player names: which pairs of spellings are too similar to coexist, and
 * which single names are acceptable at all. The pairs cover foreign letters, digits in place of
 * letters, and similar accents.
 */
namespace GameServer.Tests;

public sealed class PlayerNameTests
{
    [Theory]
    [InlineData("Соко", "COKO")]
    [InlineData("ΝΙΚΟ", "niko")]
    [InlineData("Lili", "LiIi")]
    [InlineData("Lili", "lıl1")]
    [InlineData("Bob", "b0b")]
    [InlineData("Sasha", "Ѕаѕһа")]
    [InlineData("Ştefan", "Ștefan")]
    [InlineData("Đuro", "Ðuro")]
    [InlineData("Nĭko", "Nǐko")]
    public void Names_that_look_alike_are_confusable(string name, string other) => Assert.True(PlayerNames.AreConfusable(name, other));

    [Fact]
    public void Latin_Greek_Cyrillic_and_East_Asian_names_are_allowed_but_confusable_characters_and_misplaced_spaces_or_hyphens_are_not()
    {
        Assert.All((string[])["Zoë", "Đặng Anh", "Łucja", "Ольга", "Ґанна", "Ελένη", "서연", "ジョー", "山下 Bob", "O'Neill-Smith 2"], static name => Assert.True(PlayerNames.IsAllowed(name), name));
        // A Roman numeral, Lisu, Cherokee, full-width letters, a stroke of Chinese, a combining accent, and two alphabets.
        Assert.All((string[])["Aⅾa", "ꓮꓓꓮ", "ᎪᎠᎪ", "Ａｄａ", "A丨ice", "Ada\u0301", "Аda", "Ada ", "A--a", "Ada\n"], static name => Assert.False(PlayerNames.IsAllowed(name), name));
    }
}
