using System.Text;

namespace KX.Utility;

/// <summary>A profanity filter for text from players. Masks listed words and long runs of digits.</summary>
/// <remarks>
/// Text is compared in lower case and half width, so the listed words must be written that way. Special characters (all but ASCII letters, digits
/// and Chinese characters) before and within a word are ignored, and masked with it; a listed word must not contain any. The shortest word wins.
/// </remarks>
public sealed class FilterHelper
{
    private WordNode? wordNodes;

    private enum RNodeType
    {
        Word = 0,
        Number = 1,
    }

    public static FilterHelper Instance { get; } = new();

    /// <summary>Sets the words that the filter masks. Only the first call has an effect.</summary>
    public void InitDictionary(IEnumerable<string> words)
    {
        if (wordNodes is not null) return;
        wordNodes = new WordNode();
        foreach (string word in words) wordNodes.Add(word);
    }

    /// <summary>Replaces each character of listed words and of long runs of digits.</summary>
    /// <param name="filterNum">The minimum length of the runs of digits to mask; 0 to mask none. A single digit is never masked.</param>
    /// <param name="numReplace">Replaces a whole run of digits; null to replace each digit.</param>
    public string FilterWithChar(string? sourceText, char replaceChar, int filterNum = 0, string? numReplace = null) =>
        Filter(sourceText, filterNum, (result, found) =>
        {
            if (found.type == RNodeType.Number && numReplace is not null) result.Append(numReplace);
            else result.Append(replaceChar, found.len);
        });

    /// <summary>
    /// Replaces each listed word by <paramref name="replaceStr"/>, and each long run of digits by <paramref name="numReplace"/>. If one of these
    /// texts is null, the other one is used for both.
    /// </summary>
    /// <param name="filterNum">The minimum length of the runs of digits to mask; 0 to mask none. A single digit is never masked.</param>
    public string FilterWithStr(string? sourceText, string? replaceStr, int filterNum = 0, string? numReplace = null) =>
        Filter(sourceText, filterNum, (result, found) =>
            result.Append(found.type == RNodeType.Number ? numReplace ?? replaceStr : replaceStr ?? numReplace));

    private string Filter(string? text, int filterNum, Action<StringBuilder, RNode> replace)
    {
        if (string.IsNullOrEmpty(text)) return "";
        char[] plain = ToDBC(text);
        StringBuilder? result = null;
        int copied = 0;
        for (int i = 0; i < plain.Length;)
        {
            var found = Find(plain, i, filterNum);
            if (found.len == 0)
            {
                // All positions in a run of special characters lead to the same word.
                do i++;
                while (i < plain.Length && checkSpecialSym(plain[i]) && checkSpecialSym(plain[i - 1]));
                continue;
            }

            result ??= new StringBuilder(text.Length);
            result.Append(text, copied, i - copied);
            replace(result, found);
            i = copied = i + found.len;
        }

        return result?.Append(text, copied, text.Length - copied).ToString() ?? text;
    }

    private RNode Find(ReadOnlySpan<char> text, int cursor, int filterNum)
    {
        int digits = filterNum > 0 ? CheckNumberSeq(text, cursor, filterNum) : 0;
        return digits > 0 ? new RNode(digits, RNodeType.Number) : new RNode(Check(text, cursor), RNodeType.Word);
    }

    /// <summary>Returns the length of the word to mask at a position, including special characters before and in it; 0 for none.</summary>
    private int Check(ReadOnlySpan<char> text, int cursor) =>
        wordNodes is null ? 0 : Math.Max(0, wordNodes.checkAndGetEndIndex(text, cursor) - cursor + 1);

    /// <summary>Returns the length of the run of digits at a position; 0 if it is too short, as a single digit always is.</summary>
    private static int CheckNumberSeq(ReadOnlySpan<char> text, int cursor, int filterNum)
    {
        int length = text[cursor..].IndexOfAnyExceptInRange('0', '9');
        if (length < 0) length = text.Length - cursor;
        return length >= Math.Max(2, filterNum) ? length : 0;
    }

    /// <summary>Converts a text to half width and lower case, character by character.</summary>
    private static char[] ToDBC(string text)
    {
        char[] plain = new char[text.Length];
        for (int i = 0; i < plain.Length; i++)
        {
            char half = text[i] switch
            {
                '\u3000' => ' ',
                >= '\uFF01' and <= '\uFF5E' => (char)(text[i] - 0xFEE0),
                _ => text[i],
            };
            plain[i] = char.ToLowerInvariant(half);
        }

        return plain;
    }

    /// <summary>Whether the word filter ignores a character before and within words: any but Chinese characters, ASCII letters and digits.</summary>
    internal static bool checkSpecialSym(char c) => !isCHS(c) && !isNum(c) && !isAlphabet(c);

    private static bool isCHS(char c) => c is >= '\u4E00' and <= '\u9FA5';

    private static bool isNum(char c) => char.IsAsciiDigit(c);

    private static bool isAlphabet(char c) => char.IsAsciiLetter(c);

    /// <summary>A listed word or run of digits that was found: its length in characters, and which of the two it is.</summary>
    private readonly record struct RNode(int len, RNodeType type);
}
