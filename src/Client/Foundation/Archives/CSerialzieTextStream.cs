using System.Buffers;
using System.Globalization;
using System.Text;

namespace Framework;

/// <summary>The text buffer of a text archive. Each line is an entry: a name, a colon and the values.</summary>
/// <remarks>
/// Names are for human readers only: entries are read in the order in which they were written, whatever their names.
/// Among the values, "," and ";" are separators, a backslash escapes the next character, and "//" starts a comment to the end of the line.
/// Numbers are in the invariant culture. A value that can't be parsed is 0, false or empty.
/// </remarks>
public sealed class CSerialzieTextStream : ArchiveBuffer
{
    /// <summary>The characters that aren't always plain text in a value, such as separators.</summary>
    private static readonly SearchValues<byte> specialCharacters = SearchValues.Create("\t\\/,;\r\n"u8);

    private bool bEndLine;
    private byte[] pTempString = [];
    private int nStringLen;

    /// <summary>The length of the current value up to its last escaped character. This part is not trimmed, even if it ends with a space.</summary>
    private int nEscapedLen;

    public CSerialzieTextStream(SerializeType arType) => m_arType = arType;

    public CSerialzieTextStream(SerializeType arType, byte[]? buffer, int nBufSize)
    {
        m_arType = arType;
        m_pData = new byte[nBufSize];
        buffer.AsSpan(0, buffer is null ? 0 : nBufSize).CopyTo(m_pData);
        m_nSize = m_nSizeMax = nBufSize;
    }

    private int m_nStringMaxLen => pTempString.Length;

    public override int GetBufferSize() => m_nSize;

    // ---- Writing entries -------------------------------------------------------------------------------------

    public void WriteValue(string szName, bool tValue) => WriteEntry(szName, tValue ? "True"u8 : "False"u8);

    /// <summary>Writes a byte, short or int as an entry with a name.</summary>
    public void WriteValue(string szName, int tValue) => WriteValue(szName, (long)tValue);

    /// <summary>Writes a uint or long as an entry with a name. The overload for float would lose digits.</summary>
    public void WriteValue(string szName, long tValue)
    {
        WriteHeader(szName);
        Push(tValue, "");
        EndLine();
    }

    public void WriteValue(string szName, float tValue)
    {
        WriteHeader(szName);
        Push(tValue);
        EndLine();
    }

    public void WriteValue(string szName, double tValue)
    {
        WriteHeader(szName);
        Push(tValue == 0 ? 0 : tValue, "G15");
        EndLine();
    }

    public void WriteValue(string szName, Vector3 tValue)
    {
        WriteHeader(szName);
        Push(tValue);
        EndLine();
    }

    public void WriteValue(string szName, Quaternion tValue)
    {
        WriteHeader(szName);
        Push(new Vector3(tValue.X, tValue.Y, tValue.Z));
        Put(","u8);
        Push(tValue.W);
        Put(";"u8);
        EndLine();
    }

    public void WriteValue(string szName, Rect tValue)
    {
        WriteHeader(szName);
        Push(new Vector3(tValue.X, tValue.Y, tValue.XMax));
        Put(","u8);
        Push(tValue.YMax);
        EndLine();
    }

    public void WriteValue(string szName, Bounds tValue)
    {
        WriteHeader(szName);
        Push(tValue.Min);
        Put(";"u8);
        Push(tValue.Max);
        EndLine();
    }

    public void WriteValue(string szName, string? tValue)
    {
        WriteHeader(szName);
        WriteString(tValue, "\r\n");
    }

    public void WriteArray(string szName, int[]? aValue)
    {
        WriteHeader(szName);
        for (int i = 0; i < aValue?.Length; i++)
        {
            if (i > 0) Put(","u8);
            Push(aValue[i]);
        }

        EndLine();
    }

    public void WriteArray(string szName, string[]? aValue)
    {
        WriteHeader(szName);
        for (int i = 0; i < aValue?.Length; i++) WriteString(aValue[i], i < aValue.Length - 1 ? "," : "");
        EndLine();
    }

    // ---- Reading entries; the name argument is ignored -------------------------------------------------------

    public void ReadValue(string szName, ref bool tValue)
    {
        SkipName();
        var token = ReadToken();
        tValue = Ascii.EqualsIgnoreCase(token, "true"u8) || StringToInt(token, 0) != 0;
    }

    public void ReadValue(string szName, ref byte tValue) => tValue = (byte)ReadInt();

    public void ReadValue(string szName, ref short tValue) => tValue = (short)ReadInt();

    public void ReadValue(string szName, ref int tValue) => tValue = ReadInt();

    public void ReadValue(string szName, ref float tValue)
    {
        SkipName();
        tValue = float_parse(ReadToken());
    }

    public void ReadValue(string szName, ref double tValue)
    {
        SkipName();
        tValue = double_parse(ReadToken());
    }

    public void ReadValue(string szName, ref string tValue)
    {
        SkipName();
        tValue = readString();
    }

    public void ReadValue(string szName, ref Vector3 tValue)
    {
        SkipName();
        tValue = ReadVector();
    }

    public void ReadValue(string szName, ref Quaternion tValue)
    {
        SkipName();
        tValue = new Quaternion(ReadVector(), float_parse(ReadToken()));
    }

    public void ReadValue(string szName, ref Rect tValue)
    {
        SkipName();
        var corners = new Vector4(ReadVector(), float_parse(ReadToken()));
        tValue = Rect.FromMinMax(new Vector2(corners.X, corners.Y), new Vector2(corners.Z, corners.W));
    }

    public void ReadValue(string szName, ref Bounds tValue)
    {
        SkipName();
        tValue = new Bounds(ReadVector(), ReadVector());
    }

    public void ReadArray(string szName, ref int[] aValue)
    {
        var values = new List<int>();
        SkipName();
        while (ReadNext(out var token))
            if (!token.IsEmpty) values.Add(StringToInt(token, 0));
        aValue = [.. values];
    }

    public void ReadArray(string szName, ref string[] aValue)
    {
        var values = new List<string>();
        SkipName();
        while (ReadNext(out var token))
            if (!token.IsEmpty) values.Add(Encoding.UTF8.GetString(token));
        aValue = [.. values];
    }

    // ---- Names and single values -----------------------------------------------------------------------------

    /// <summary>Writes the name of an entry and a colon. Names are ASCII: each character becomes one byte.</summary>
    public void WriteHeader(string strHeader)
    {
        var bytes = Claim(strHeader.Length + 1);
        for (int i = 0; i < strHeader.Length; i++) bytes[i] = (byte)strHeader[i];
        bytes[^1] = (byte)':';
    }

    /// <summary>Writes a string with its special characters escaped, then <paramref name="strTab"/>, a separator or line end, as it is.</summary>
    public void WriteString(string? strValue, string strTab)
    {
        push_string(strValue, bCheck: true);
        push_string(strTab, bCheck: false);
    }

    public void push_string(string? strValue, bool bCheck)
    {
        if (string.IsNullOrEmpty(strValue)) return;
        if (bCheck) strValue = Escape(strValue);
        Encoding.UTF8.GetBytes(strValue, Claim(Encoding.UTF8.GetByteCount(strValue)));
    }

    /// <summary>Reads the name of the next entry, and moves past its colon.</summary>
    public string readHeadstring()
    {
        int start = m_nPos;
        SkipName();
        var name = m_pData.AsSpan(start, m_nPos - start);
        if (name is [.., (byte)':']) name = name[..^1];
        return Encoding.UTF8.GetString(name.TrimStart(" \t"u8).TrimEnd((byte)' '));
    }

    /// <summary>
    /// Reads the next value without its escapes, and moves past the separator or line end after it: after the last value of a line, the next call
    /// reads from the next line. Empty if only the line end is left.
    /// </summary>
    public string readString() => Encoding.UTF8.GetString(ReadToken());

    /// <summary>
    /// Counts the separators up to the end of the line, without moving the position. If the line ends with a comment, those of the next line count
    /// too.
    /// </summary>
    public int countValue()
    {
        int count = 0;
        for (int at = m_nPos; at < m_nSize;)
        {
            if (trySkipEnter(ref at)) continue;
            switch (m_pData[at++])
            {
                case (byte)'\r' or (byte)'\n': return count;
                case (byte)'\\': at++; break;
                case (byte)',' or (byte)';': count++; break;
            }
        }

        return count;
    }

    /// <summary>Moves a position past the comment that starts there, line end included. Returns false if there is none.</summary>
    public bool trySkipEnter(ref int nPos)
    {
        var rest = m_pData.AsSpan(nPos, m_nSize - nPos);
        if (!rest.StartsWith("//"u8)) return false;
        int end = rest.IndexOfAny("\r\n"u8);
        nPos = end < 0 ? m_nSize : nPos + end + (rest[end..].StartsWith("\r\n"u8) ? 2 : 1);
        return true;
    }

    public static int StringToInt(ReadOnlySpan<byte> szName, int nDef) =>
        szName.IsEmpty ? nDef
        : int.TryParse(szName, NumberStyles.Integer, CultureInfo.InvariantCulture, out int value) ? value : 0;

    public static float float_parse(ReadOnlySpan<byte> szName) => Parse<float>(szName);

    public static double double_parse(ReadOnlySpan<byte> szName) => Parse<double>(szName);

    private static T Parse<T>(ReadOnlySpan<byte> text) where T : struct, IFloatingPointIeee754<T>
    {
        if (!T.TryParse(text, NumberStyles.Float | NumberStyles.AllowThousands, CultureInfo.InvariantCulture, out var value)) return T.Zero;
        bool tooLarge = T.IsInfinity(value) && text.ContainsAnyInRange((byte)'0', (byte)'9');
        return tooLarge ? T.Zero : value;
    }

    private static string Escape(string text)
    {
        if (!text.AsSpan().ContainsAny(",;\\/\t\r\n") && text[0] != ' ' && text[^1] != ' ') return text;
        var escaped = new StringBuilder(text.Length + 8);
        for (int i = 0; i < text.Length; i++)
        {
            bool startsComment = text.AsSpan(i).StartsWith("//");
            bool isOuterSpace = text[i] == ' ' && (i == 0 || i == text.Length - 1);
            if (startsComment || isOuterSpace || text[i] is ',' or ';' or '\\' or '\t' or '\r' or '\n') escaped.Append('\\');
            escaped.Append(text[i]);
        }

        return escaped.ToString();
    }

    private void WriteEntry(string name, ReadOnlySpan<byte> value)
    {
        WriteHeader(name);
        Put(value);
        EndLine();
    }

    private void EndLine() => Put("\r\n"u8);

    private void Push(int value) => Push(value, "");

    /// <summary>Appends a number with up to 7 significant digits. Negative zero is written as 0.</summary>
    private void Push(float value) => Push(value == 0 ? 0 : value, "G7");

    private void Push(Vector3 value)
    {
        Push(value.X);
        Put(","u8);
        Push(value.Y);
        Put(","u8);
        Push(value.Z);
    }

    private void Push<T>(T value, string format) where T : IUtf8SpanFormattable
    {
        Span<byte> text = stackalloc byte[32];
        value.TryFormat(text, out int length, format, CultureInfo.InvariantCulture);
        Put(text[..length]);
    }

    private int ReadInt()
    {
        SkipName();
        return StringToInt(ReadToken(), 0);
    }

    private Vector3 ReadVector() => new(float_parse(ReadToken()), float_parse(ReadToken()), float_parse(ReadToken()));

    private void SkipName()
    {
        bEndLine = false;
        int length = m_pData.AsSpan(m_nPos, m_nSize - m_nPos).IndexOf((byte)':');
        m_nPos = length < 0 ? m_nSize : m_nPos + length + 1;
    }

    /// <summary>Reads the next value of the line, which is empty if only the line end is left. Returns false once the line is over.</summary>
    private bool ReadNext(out ReadOnlySpan<byte> token)
    {
        bool any = !bEndLine && m_nPos < m_nSize;
        token = any ? ReadToken() : default;
        return any;
    }

    private ReadOnlySpan<byte> ReadToken()
    {
        bEndLine = false;
        clear_temp();
        while (m_nPos < m_nSize && !bEndLine)
        {
            if (trySkipEnter(ref m_nPos))
            {
                // Right after the colon or a separator, the value continues on the next line; after a value, the line ends.
                bEndLine = nStringLen > 0;
                continue;
            }

            byte next = m_pData[m_nPos++];
            switch (next)
            {
                case (byte)'\t':
                    break;
                case (byte)' ' when nStringLen == 0:
                    break;
                case (byte)'\\':
                    if (m_nPos < m_nSize) push_temp(m_pData.AsSpan(m_nPos++, 1));
                    nEscapedLen = nStringLen;
                    break;
                case (byte)'\r' or (byte)'\n':
                    if (next == '\r' && m_nPos < m_nSize && m_pData[m_nPos] == '\n') m_nPos++;
                    bEndLine = true;
                    break;
                case (byte)',' or (byte)';':
                    if (nStringLen > 0) return Collected;
                    break;
                default:
                    PushRun();
                    break;
            }
        }

        return Collected;
    }

    /// <summary>Appends the character that was just read, and all after it up to the next special character, to the current value.</summary>
    private void PushRun()
    {
        int start = m_nPos - 1;
        int length = m_pData.AsSpan(m_nPos, m_nSize - m_nPos).IndexOfAny(specialCharacters);
        m_nPos = length < 0 ? m_nSize : m_nPos + length;
        push_temp(m_pData.AsSpan(start, m_nPos - start));
    }

    // ---- The current value -----------------------------------------------------------------------------------

    private ReadOnlySpan<byte> Collected
    {
        get
        {
            int length = pTempString.AsSpan(0, nStringLen).TrimEnd((byte)' ').Length;
            return pTempString.AsSpan(0, Math.Max(length, nEscapedLen));
        }
    }

    private void clear_temp() => nStringLen = nEscapedLen = 0;

    private void push_temp(ReadOnlySpan<byte> bytes)
    {
        if (nStringLen + bytes.Length > m_nStringMaxLen)
            Array.Resize(ref pTempString, Math.Max(32, (nStringLen + bytes.Length) * 3 / 2));
        bytes.CopyTo(pTempString.AsSpan(nStringLen));
        nStringLen += bytes.Length;
    }
}
