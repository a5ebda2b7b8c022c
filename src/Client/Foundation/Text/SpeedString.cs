using System.Text;

namespace KX.Utility;

/// <summary>Builds short strings with numbers that change every frame, without allocating.</summary>
public sealed class SpeedString(int capacity)
{
    /// <summary>A buffer for the digits of a number, with room for a sign and ten digits.</summary>
    private readonly char[] intParser = new char[11];

    /// <summary>The content. Its capacity is fixed: appending more throws.</summary>
    public readonly StringBuilder string_builder = new(capacity, capacity);

    /// <summary>The characters of the content; valid until it changes.</summary>
    internal ReadOnlySpan<char> Characters
    {
        get
        {
            foreach (var chunk in string_builder.GetChunks()) return chunk.Span;
            return default;
        }
    }

    public void Clear() => string_builder.Clear();

    public void Append(string value) => string_builder.Append(value);

    public void Append(int value)
    {
        value.TryFormat(intParser, out int count);
        string_builder.Append(intParser, 0, count);
    }

    /// <summary>Writes the digits of a number into a buffer and returns their count; 0 if they don't fit.</summary>
    public static int ToCharArray(uint value, char[] buffer, int bufferIndex)
    {
        value.TryFormat(buffer.AsSpan(bufferIndex), out int count);
        return count;
    }
}
