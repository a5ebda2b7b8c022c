using System.Text.RegularExpressions;

namespace GameServer;

/// <summary>What people may be called, so that nobody passes for somebody else.</summary>
internal static partial class Names
{
    /// <summary>Letters and digits that look the same. Capital ones do for all.</summary>
    private static readonly string[] alike =
    [
        // Of different alphabets.
        "ILıİΙІӀ1", "OΟО0", "З3", "AΑА", "BΒВ", "CС", "EΕЕ", "HΗНҺ", "JЈ", "KΚК", "MΜМ", "NΝ", "PΡР", "SЅ", "TΤТ", "XΧХ", "YΥУҮ", "ZΖ", "ΓГ", "ΠП", "ΦФ",
        "ÄӒ", "ÆӔ", "ÇҪ", "ÈЀ", "ËЁ", "ĦЋ", "ÍΊ", "ÏΪЇ", "ÓΌ", "ÖӦ", "ŸΫӰ",
        // With marks that are hard to tell apart.
        "ĐÐ", "ĂǍӐ", "ĔĚӖ", "ĬǏ", "ŎǑ", "ŬǓ", "ḌḐ", "ḤḨ", "ĶḲ", "ĻḶ", "ŅṆ", "ŖṚ", "ŞȘṢ", "ŢȚṬ",
    ];

    // Letters that languages are written with today, but for those that look like another or like two.
    private const string Latin = "A-Za-zÀ-ÖØ-öø-ıĴ-ķĹ-ľŁ-ňŊ-žƠơƯưǍ-ǜȘ-țḀ-ẙẠ-ỹ", Greek = "ΆΈ-ΊΌΎ-ώ", Cyrillic = "Ѐ-џҊ-ӿ";

    /// <summary>Digits, and the letters of East Asia, which are written beside any others.</summary>
    private const string Common = "0-9々ぁ-ゖァ-ヺー㐀-䶿一-丧丩-鿿가-힣";

    /// <summary>Letters of one alphabet, with single spaces, dashes or apostrophes between them.</summary>
    public static bool IsAllowed(string name) => Form().IsMatch(name);

    /// <summary>Whether one could be taken for the other.</summary>
    public static bool LookAlike(string name, string other) => Fold(name) == Fold(other);

    /// <summary>Whether a character would end a line of text, or turn it around.</summary>
    public static bool DisturbsLine(char character) => char.IsControl(character) || character is (>= '\u2028' and <= '\u202E') or (>= '\u2066' and <= '\u2069');

    private static string Fold(string name) => string.Concat(name.ToUpperInvariant().Select(static letter => alike.FirstOrDefault(letters => letters.Contains(letter))?[0] ?? letter));

    [GeneratedRegex($@"^(?=([{Common}{Latin} '-]+|[{Common}{Greek} '-]+|[{Common}{Cyrillic} '-]+)\z)[^ '-]+([ '-][^ '-]+)*\z")]
    private static partial Regex Form();
}
