using System.Text;

namespace KX.Utility;

/// <summary>Masks listed words, and long runs of digits, in what players write.</summary>
/// <remarks>
/// Texts are compared in lower case and half width, so that is how the listed words have to be written. Whatever is no letter,
/// digit or Chinese character may stand before and within a word, and is masked with it. The shortest word wins.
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

    /// <summary>Takes the listed words. Only the first list counts.</summary>
    public void InitDictionary(IEnumerable<string> words)
    {
        if (wordNodes is not null) return;
        wordNodes = new WordNode();
        foreach (string word in words) wordNodes.Add(word);
    }

    /// <summary>Replaces each character of what is found.</summary>
    /// <param name="filterNum">The length from which on runs of digits are masked too; 0 for never.</param>
    /// <param name="numReplace">Stands for a whole run of digits instead.</param>
    public string FilterWithChar(string? sourceText, char replaceChar, int filterNum = 0, string? numReplace = null) =>
        Filter(sourceText, filterNum, (result, found) =>
        {
            if (found.type == RNodeType.Number && numReplace is not null) result.Append(numReplace);
            else result.Append(replaceChar, found.len);
        });

    /// <summary>Puts one text in the place of each word, and one in that of each run of digits.</summary>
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
                // A run of special characters leads to the same word from all its places.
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

    /// <summary>The length of a listed word at a place, with what is special before and in it; 0 when there is none.</summary>
    private int Check(ReadOnlySpan<char> text, int cursor) =>
        wordNodes is null ? 0 : Math.Max(0, wordNodes.checkAndGetEndIndex(text, cursor) - cursor + 1);

    /// <summary>The length of a run of digits at a place; 0 when it is too short. A lone digit always is.</summary>
    private static int CheckNumberSeq(ReadOnlySpan<char> text, int cursor, int filterNum)
    {
        int length = text[cursor..].IndexOfAnyExceptInRange('0', '9');
        if (length < 0) length = text.Length - cursor;
        return length >= Math.Max(2, filterNum) ? length : 0;
    }

    /// <summary>Brings a text to half width and lower case, character by character.</summary>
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

    /// <summary>What may stand between the characters of a word without parting them.</summary>
    internal static bool checkSpecialSym(char c) => !isCHS(c) && !isNum(c) && !isAlphabet(c);

    private static bool isCHS(char c) => c is >= '\u4E00' and <= '\u9FA5';

    private static bool isNum(char c) => char.IsAsciiDigit(c);

    private static bool isAlphabet(char c) => char.IsAsciiLetter(c);

    /// <summary>A stretch to be replaced.</summary>
    private readonly record struct RNode(int len, RNodeType type);
}
