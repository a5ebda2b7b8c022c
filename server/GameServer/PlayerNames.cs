using System.Text.RegularExpressions;

namespace GameServer;

/// <summary>The rules for player names. They prevent names that could be mistaken for those of others.</summary>
internal static partial class PlayerNames
{
    /// <summary>Groups of characters that look the same (confusables), one string for each. Names are compared in upper case.</summary>
    private static readonly string[] confusables =
    [
        // In different alphabets.
        "ILıİΙІӀ1", "OΟО0", "З3", "AΑА", "BΒВ", "CС", "EΕЕ", "HΗНҺ", "JЈ", "KΚК", "MΜМ", "NΝ", "PΡР", "SЅ", "TΤТ", "XΧХ", "YΥУҮ", "ZΖ", "ΓГ", "ΠП", "ΦФ",
        "ÄӒ", "ÆӔ", "ÇҪ", "ÈЀ", "ËЁ", "ĦЋ", "ÍΊ", "ÏΪЇ", "ÓΌ", "ÖӦ", "ŸΫӰ",
        // With similar diacritics.
        "ĐÐ", "ĂǍӐ", "ĔĚӖ", "ĬǏ", "ŎǑ", "ŬǓ", "ḌḐ", "ḤḨ", "ĶḲ", "ĻḶ", "ŅṆ", "ŖṚ", "ŞȘṢ", "ŢȚṬ",
    ];

    // Regex ranges with the letters of today's languages. Some are left out because they look like others or like a pair of letters.
    private const string Latin = "A-Za-zÀ-ÖØ-öø-ıĴ-ķĹ-ľŁ-ňŊ-žƠơƯưǍ-ǜȘ-țḀ-ẙẠ-ỹ", Greek = "ΆΈ-ΊΌΎ-ώ", Cyrillic = "Ѐ-џҊ-ӿ";

    /// <summary>Regex ranges with the characters that can be combined with any alphabet: digits and East Asian letters.</summary>
    private const string Common = "0-9々ぁ-ゖァ-ヺー㐀-䶿一-丧丩-鿿가-힣";

    /// <summary>
    /// Whether a name is allowed: letters of one alphabet, East Asian letters and digits, with single spaces, dashes or apostrophes between
    /// them.
    /// </summary>
    public static bool IsAllowed(string name) => Form().IsMatch(name);

    /// <summary>Whether two names are the same except for upper and lower case and characters that look the same.</summary>
    public static bool AreConfusable(string name, string other) => ToSkeleton(name) == ToSkeleton(other);

    /// <summary>Whether a character is a control character, breaks a line or changes the direction of text. Chat lines must not have any.</summary>
    public static bool IsControlOrBidi(char character) => char.IsControl(character) || character is (>= '\u2028' and <= '\u202E') or (>= '\u2066' and <= '\u2069');

    private static string ToSkeleton(string name) => string.Concat(name.ToUpperInvariant().Select(static letter => confusables.FirstOrDefault(letters => letters.Contains(letter))?[0] ?? letter));

    [GeneratedRegex($@"^(?=([{Common}{Latin} '-]+|[{Common}{Greek} '-]+|[{Common}{Cyrillic} '-]+)\z)[^ '-]+([ '-][^ '-]+)*\z")]
    private static partial Regex Form();
}
