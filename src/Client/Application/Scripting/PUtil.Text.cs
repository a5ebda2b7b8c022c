using System.Text;
using Scripting;

namespace KX.Utility;

/// <summary>The toolbox that the whole client and its scripts share.</summary>
[Exposed]
public static partial class PUtil
{
    /// <summary>Puts values into the places of a text: {0}, {1} and so on.</summary>
    [Exposed] public static string Format(string format, params object?[] args) => string.Format(format, ValuesIn(args));

    /// <summary>Joins the texts of all values. A missing one adds nothing.</summary>
    [Exposed] public static string StringBuilder(params object?[]? args) => string.Concat(ValuesIn(args ?? []));

    /// <summary>Scripts may have the values in a table.</summary>
    private static object?[] ValuesIn(object?[] args) => args is [LuaTable list] ? [.. Enumerable.Range(1, list.Length).Select(i => list.Get<object>(i))] : args;

    /// <summary>Escapes every byte of a text, letters too, as a percent sign and one or two digits. Not the form that web servers read.</summary>
    [Exposed]
    public static string UrlEncode(string str)
    {
        var encoded = new StringBuilder(str.Length * 3);
        foreach (byte value in Encoding.UTF8.GetBytes(str)) encoded.Append($"%{value:x}");
        return encoded.ToString();
    }

    /// <summary>Packs a text, hides it from a passing glance behind a key, and makes it plain characters again.</summary>
    [Exposed] public static string SimpleEncodeString(string str, string? xor = null) => PackedText.Pack(str, xor);

    /// <summary>Undoes <see cref="SimpleEncodeString"/> with the same key.</summary>
    [Exposed] public static string SimpleDecodeString(string str, string? xor = null) => PackedText.Unpack(str, xor);

    /// <summary>Half of a new unique id, as a number that can be negative.</summary>
    [Exposed] public static string Guid() => BitConverter.ToInt64(System.Guid.NewGuid().ToByteArray()).ToString();

    // ---- The word filter -------------------------------------------------------------------------------------

    /// <summary>Takes the words to be masked. Only the first list counts.</summary>
    [Exposed] public static void InitSentiveWords(string[] words) => FilterHelper.Instance.InitDictionary(words);

    [Exposed]
    public static string FilterWithChar(string? sourceText, char replaceChar, int filterNum = 0, string? numReplace = null) =>
        FilterHelper.Instance.FilterWithChar(sourceText, replaceChar, filterNum, numReplace);

    [Exposed]
    public static string FilterWithStr(string? sourceText, string? replaceStr, int filterNum = 0, string? numReplace = null) =>
        FilterHelper.Instance.FilterWithStr(sourceText, replaceStr, filterNum, numReplace);

    /// <summary>Scripts may ask, but no word is refused this way: texts are masked instead.</summary>
    [Exposed] public static bool CheckSensitiveWord(string word) => false;
}
