using System.Text;
using System.Text.RegularExpressions;

namespace Engine.Platform;

/// <summary>Removes credentials from texts for the log: passwords, tokens and the like are replaced by asterisks.</summary>
public static partial class Secrets
{
    private const string Stars = "***";

    /// <summary>Returns three asterisks for a secret of any length, and an empty text if there is none.</summary>
    public static string Mask(string? secret) => string.IsNullOrEmpty(secret) ? "" : Stars;

    /// <summary>Returns an address with its query string masked, since that may contain credentials.</summary>
    public static string WithoutQuery(string address) => address.IndexOf('?') is >= 0 and var query ? $"{address[..query]}?{Stars}" : address;

    /// <summary>Masks the values of all fields whose names suggest a secret, in JSON, URLs and forms.</summary>
    public static string MaskFields(string text)
    {
        StringBuilder? masked = null;
        int told = 0;
        foreach (var field in Field().EnumerateMatches(text))
        {
            int value = field.Index + field.Length;
            if (field.Index < told || value == text.Length || !SecretName().IsMatch(text.AsSpan(field.Index, field.Length))) continue;
            int quote = LengthOfQuote(text, value);
            masked ??= new StringBuilder(text.Length);
            masked.Append(text, told, value + quote - told).Append(Stars).Append(text, value, quote);
            told = quote > 0 ? EndOfQuoted(text, value, quote) : text[value] is '[' or '{' ? EndOfGroup(text, value) : EndOfBare(text, value);
        }

        return masked is null ? text : masked.Append(text, told, text.Length - told).ToString();
    }

    /// <summary>Returns the length of the quotation mark that begins a value: 0 for none, more than 1 if escaped, as in nested JSON.</summary>
    private static int LengthOfQuote(string text, int at)
    {
        int end = at;
        while (end < text.Length && text[end] == '\\') end++;
        return end < text.Length && text[end] == '"' ? end + 1 - at : 0;
    }

    /// <summary>Returns the index after a value's closing quote; without one, the end of the text, so that all the rest is masked.</summary>
    /// <param name="start">The index of the opening quote.</param>
    /// <param name="quote">The length of each quote.</param>
    private static int EndOfQuoted(string text, int start, int quote)
    {
        if (quote > 1) return text.IndexOf(text.Substring(start, quote), start + quote, StringComparison.Ordinal) is >= 0 and var end ? end + quote : text.Length;
        for (int at = start + 1; at < text.Length; at++)
        {
            if (text[at] == '\\') at++;
            else if (text[at] == '"') return at + 1;
        }

        return text.Length;
    }

    private static int EndOfGroup(string text, int start)
    {
        int open = 0;
        for (int at = start; at < text.Length; at++)
        {
            if (LengthOfQuote(text, at) is > 0 and var quote) at = EndOfQuoted(text, at, quote) - 1;
            else if (text[at] is '[' or '{') open++;
            else if (text[at] is ']' or '}' && --open == 0) return at + 1;
        }

        return text.Length;
    }

    private static int EndOfBare(string text, int start)
    {
        int length = text.AsSpan(start).IndexOfAny(" \t\r\n\"&,;}]\\");
        return length < 0 ? text.Length : start + length;
    }

    /// <summary>Matches the name of any field and everything between it and its value, such as "name: ".</summary>
    [GeneratedRegex("""(?<![\w-]) (?> [\w-]+ \\* "? \s* ) [:=] \s* (?: (?:Bearer|Basic) \s+ )?""", RegexOptions.IgnoreCase | RegexOptions.IgnorePatternWhitespace | RegexOptions.ExplicitCapture)]
    private static partial Regex Field();

    [GeneratedRegex("token | passw(?:or)?d | secret | ticket | credential | authorization | signature | session | access_?key | pf_?key | (?: auth | confirm | verify )_?code", RegexOptions.IgnoreCase | RegexOptions.IgnorePatternWhitespace | RegexOptions.ExplicitCapture)]
    private static partial Regex SecretName();
}
