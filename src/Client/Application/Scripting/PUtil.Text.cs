using System.Text;
using Scripting;

namespace KX.Utility;

/// <summary>Utility functions for scripts.</summary>
[Exposed]
public static partial class PUtil
{
    /// <summary>Replaces the placeholders {0}, {1} and so on by the values, which scripts may also pass as one table.</summary>
    [Exposed] public static string Format(string format, params object?[] args) => string.Format(format, ValuesIn(args));

    /// <summary>Concatenates the texts of all values, which scripts may also pass as one table. Null adds nothing.</summary>
    [Exposed] public static string StringBuilder(params object?[]? args) => string.Concat(ValuesIn(args ?? []));

    /// <summary>Returns the arguments, or the elements of the table if the only argument is one.</summary>
    private static object?[] ValuesIn(object?[] args) => args is [LuaTable list] ? [.. Enumerable.Range(1, list.Length).Select(i => list.Get<object>(i))] : args;

    /// <summary>Percent-encodes every byte of a text for a URL, even letters. Bytes below 16 get only one digit, which web servers misread.</summary>
    [Exposed]
    public static string UrlEncode(string str)
    {
        var encoded = new StringBuilder(str.Length * 3);
        foreach (byte value in Encoding.UTF8.GetBytes(str)) encoded.Append($"%{value:x}");
        return encoded.ToString();
    }

    /// <summary>Compresses a text, obfuscates it if there is a key, and encodes it as Base64. This is no encryption.</summary>
    [Exposed] public static string SimpleEncodeString(string str, string? xor = null) => PackedText.Pack(str, xor);

    /// <summary>Reverses <see cref="SimpleEncodeString"/>.</summary>
    /// <param name="xor">The key of the encoding; null for none.</param>
    [Exposed] public static string SimpleDecodeString(string str, string? xor = null) => PackedText.Unpack(str, xor);

    /// <summary>Returns a random id: half of a new GUID, as a decimal number that can be negative.</summary>
    [Exposed] public static string Guid() => BitConverter.ToInt64(System.Guid.NewGuid().ToByteArray()).ToString();

    // ---- The word filter -------------------------------------------------------------------------------------

    /// <summary>
    /// Sets the words that <see cref="FilterWithChar"/> and <see cref="FilterWithStr"/> mask in texts. Only the first call has an effect.
    /// </summary>
    [Exposed] public static void InitSentiveWords(string[] words) => FilterHelper.Instance.InitDictionary(words);

    [Exposed]
    public static string FilterWithChar(string? sourceText, char replaceChar, int filterNum = 0, string? numReplace = null) =>
        FilterHelper.Instance.FilterWithChar(sourceText, replaceChar, filterNum, numReplace);

    [Exposed]
    public static string FilterWithStr(string? sourceText, string? replaceStr, int filterNum = 0, string? numReplace = null) =>
        FilterHelper.Instance.FilterWithStr(sourceText, replaceStr, filterNum, numReplace);

    /// <summary>Always returns false: forbidden words are masked in texts, not refused.</summary>
    [Exposed] public static bool CheckSensitiveWord(string word) => false;
}
