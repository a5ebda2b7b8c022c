/*
 * Checks how FilterHelper masks listed words and long numbers. The list contains an empty entry
 * and a repeated word in other case, which must do no harm.
 */
using KX.Utility;

namespace Client.Tests.Foundation;

public sealed class WordFilterTests
{
    private readonly FilterHelper filter = new();

    public WordFilterTests() => filter.InitDictionary(["ab", "abc", "bad", "", "Bad", "坏话"]);

    /// <summary>
    /// The shorter word wins: "abcd" becomes "##cd". Separators before or inside a word are masked
    /// too, so " bad" gives four signs.
    /// </summary>
    [Theory]
    [InlineData("abcd", 0, null, "##cd")]
    [InlineData("B-A-D!", 0, null, "#####!")]
    [InlineData("--bad", 0, null, "#####")]
    [InlineData("ＢＡＤ Ok", 0, null, "### Ok")]
    [InlineData("说坏 话吧", 0, null, "说###吧")]
    [InlineData("call 12345 now", 5, null, "call ##### now")]
    [InlineData("call 12345 now", 6, null, "call 12345 now")]
    [InlineData("1 or 22", 1, null, "1 or ##")]
    [InlineData("tel 123456 bad", 3, "[n]", "tel [n]####")]
    [InlineData("", 3, null, "")]
    public void Listed_words_and_long_numbers_are_masked(string text, int digits, string? forDigits, string expected) =>
        Assert.Equal(expected, filter.FilterWithChar(text, '#', digits, forDigits));

    /// <summary>
    /// The text replaces a whole match, not each character: 1234 and " bad" give two times "###".
    /// </summary>
    [Theory]
    [InlineData("xx bad yy", 0, null, "xx### yy")]
    [InlineData("a 1234 bad", 3, null, "a ######")]
    [InlineData("a 1234 bad", 3, "?", "a ?###")]
    public void Listed_words_and_long_numbers_are_replaced_by_a_given_text(string text, int digits, string? forDigits, string expected) =>
        Assert.Equal(expected, filter.FilterWithStr(text, "###", digits, forDigits));
}
