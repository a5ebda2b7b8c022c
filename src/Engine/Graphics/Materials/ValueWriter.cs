using System.Runtime.InteropServices;

namespace Engine.Graphics;

/// <summary>Writes values to uniform blocks, converted to the types that the shader declares.</summary>
internal static class ValueWriter
{
    public static int SizeOf(string type) => type switch
    {
        "float" or "int" or "uint" or "bool" => 4,
        "vec2" => 8,
        "vec3" => 12,
        "vec4" or "ivec4" or "uvec4" => 16,
        "mat4" => 64,
        _ => 0,
    };

    /// <summary>Returns the distance between array elements of a given size in a uniform block, both in bytes.</summary>
    public static int StrideOf(int size) => Math.Max(16, size);

    /// <summary>Returns the number of floats that are stored for a value of a type: 4 for every vector.</summary>
    public static int WidthOf(ValueKind kind) => kind switch { ValueKind.Float or ValueKind.Int => 1, ValueKind.Matrix => 16, _ => 4 };

    /// <summary>Writes a value, or up to <paramref name="count"/> elements of an array, to a part of a uniform block.</summary>
    /// <param name="size">The size of the type that the shader declares, in bytes.</param>
    /// <param name="asInt">Whether the shader declares an integer.</param>
    public static void Write(ReadOnlySpan<float> numbers, ValueKind kind, int size, bool asInt, int count, Span<byte> into)
    {
        int given = WidthOf(kind);
        count = Math.Min(count, numbers.Length / given);
        for (int i = 0; i < count; i++)
        {
            var from = numbers.Slice(i * given, given);
            var to = MemoryMarshal.Cast<byte, float>(into.Slice(i * StrideOf(size), size));
            if (given == 1) to.Fill(Convert(from[0], kind == ValueKind.Int, asInt));
            else if (kind == ValueKind.Color) ((Vector4)((Color)new Vector4(from)).ToLinear()).CopyTo(to);
            else from[..Math.Min(to.Length, given)].CopyTo(to);
        }
    }

    /// <summary>Converts a number from the type with which it was set to that of the shader. Integers are stored as their bits.</summary>
    private static float Convert(float number, bool isInt, bool asInt) => (isInt, asInt) switch
    {
        (true, false) => BitConverter.SingleToInt32Bits(number),
        (false, true) => BitConverter.Int32BitsToSingle((int)number),
        _ => number,
    };
}
