using System.Text.RegularExpressions;

namespace Engine.Platform;

/// <summary>Makes texts fit for the log: what would let somebody in is replaced by stars.</summary>
public static partial class Secrets
{
    private const string Stars = "***";

    /// <summary>Says only whether there is a secret.</summary>
    public static string Mask(string? secret) => string.IsNullOrEmpty(secret) ? "" : Stars;

    /// <summary>Masks the values of fields whose name speaks of a secret, in JSON, in addresses and in forms.</summary>
    public static string MaskFields(string text) => Field().Replace(text, $"${{name}}${{quote}}{Stars}${{quote}}");

    // A value stands in quotes, in the escaped quotes of JSON within JSON, or bare.
    [GeneratedRegex("""
        (?<name> (?<![\w-]) [\w-]* (?: token | passw(?:or)?d | secret | ticket | credential | authorization | signature | session | access_?key | pf_?key | (?: auth | confirm | verify )_?code ) [\w-]*
          \\* "? \s* [:=] \s* (?: (?:Bearer|Basic) \s+ )? )
        (?: (?<quote> \\+" ) .*? \k<quote> | (?<quote> " ) (?: \\. | [^"\\] )* " | [^\s"&,;}\\]+ )
        """, RegexOptions.IgnoreCase | RegexOptions.IgnorePatternWhitespace | RegexOptions.ExplicitCapture)]
    private static partial Regex Field();
}
