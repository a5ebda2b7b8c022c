using System.Text.RegularExpressions;

namespace GameServer;

/// <summary>What people may be called, so that nobody passes for somebody else.</summary>
internal static partial class Names
{
    /// <summary>Letters and digits that look like others, and those others. Capital ones do for all.</summary>
    private const string Others = "LıİΙІӀ10ΑΒΕΖΗΚΜΝΟΡΤΥΧАВЕЗКМНОРСТУХЅЈ", Same = "IIIIIIIOABEZHKMNOPTYXABE3KMHOPCTYXSJ";

    // Letters that languages are written with today, but for those that look like another or like two.
    private const string Latin = "A-Za-zÀ-ÖØ-öø-ıĴ-ķĹ-ľŁ-ňŊ-žƠơƯưǍ-ǜȘ-țḀ-ỹ", Greek = "ΆΈ-ΊΌΎ-ώ", Cyrillic = "Ѐ-џҊ-ӿ";

    /// <summary>Digits, and the letters of East Asia, which are written beside any others.</summary>
    private const string Common = "0-9々ぁ-ゖァ-ヺー㐀-䶿一-丧丩-鿿가-힣";

    /// <summary>Letters of one alphabet, with single spaces, dashes or apostrophes between them.</summary>
    public static bool IsAllowed(string name) => Form().IsMatch(name);

    /// <summary>Whether one could be taken for the other.</summary>
    public static bool LookAlike(string name, string other) => Fold(name) == Fold(other);

    /// <summary>Whether a character would end a line of text, or turn it around.</summary>
    public static bool DisturbsLine(char character) => char.IsControl(character) || character is (>= '\u2028' and <= '\u202E') or (>= '\u2066' and <= '\u2069');

    private static string Fold(string name) => string.Concat(name.ToUpperInvariant().Select(static letter => Others.IndexOf(letter) is >= 0 and var place ? Same[place] : letter));

    [GeneratedRegex($@"^(?=([{Common}{Latin} '-]+|[{Common}{Greek} '-]+|[{Common}{Cyrillic} '-]+)\z)[^ '-]+([ '-][^ '-]+)*\z")]
    private static partial Regex Form();
}
