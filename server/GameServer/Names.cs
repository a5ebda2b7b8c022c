using System.Text.RegularExpressions;

namespace GameServer;

/// <summary>What people may be called, so that nobody passes for somebody else.</summary>
internal static partial class Names
{
    /// <summary>Capital letters that look like those below them.</summary>
    private const string Others = "ΑΒΕΖΗΙΚΜΝΟΡΤΥΧАВЕКМНОРСТУХЅІЈԚԜ", Latin = "ABEZHIKMNOPTYXABEKMHOPCTYXSIJQW";

    /// <summary>Letters and digits of a language, with single spaces, dashes or apostrophes between them.</summary>
    public static bool IsAllowed(string name) =>
        Form().IsMatch(name) && !name.Any(IsUnseen) && name.Where(char.IsLetter).Select(AlphabetOf).Where(static alphabet => alphabet != 0).Distinct().Count() <= 1;

    /// <summary>Whether one could be taken for the other.</summary>
    public static bool LookAlike(string name, string other) => Fold(name) == Fold(other);

    /// <summary>Whether a character would end a line of text, or turn it around.</summary>
    public static bool DisturbsLine(char character) => char.IsControl(character) || character is (>= '\u2028' and <= '\u202E') or (>= '\u2066' and <= '\u2069');

    private static string Fold(string name) => string.Concat(name.ToUpperInvariant().Select(static letter => Others.IndexOf(letter) is >= 0 and var place ? Latin[place] : letter));

    /// <summary>Letters and marks that take no room or leave it empty, and accents apart from their letters, which would make two names of one.</summary>
    private static bool IsUnseen(char character) =>
        character is (>= '\u0300' and <= '\u036F') or '\u115F' or '\u1160' or '\u17B4' or '\u17B5' or (>= '\u180B' and <= '\u180F') or '\u3164' or (>= '\uFE00' and <= '\uFE0F') or '\uFFA0';

    /// <summary>A number for the letters that belong together; 0 for those of East Asia, which are written beside any other.</summary>
    private static int AlphabetOf(char letter) => letter switch
    {
        < '\u0250' or (>= '\u1E00' and < '\u1F00') => 1,
        >= '\u1F00' and < '\u2000' => 3,
        >= '\u0500' and < '\u0530' => 4,
        (>= '\u1100' and < '\u1200') or (>= '\u2E80' and < '\uD800') => 0,
        _ => letter >> 8,
    };

    [GeneratedRegex(@"^[\p{L}\p{N}][\p{L}\p{M}\p{N}]*([ '-][\p{L}\p{N}][\p{L}\p{M}\p{N}]*)*\z")]
    private static partial Regex Form();
}
