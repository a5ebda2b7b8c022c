/*
 * Copies the memory of unmanaged values to and from a stream unconverted, so Read needs the same
 * element layout and byte order that Write had.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine.Platform;

/// <summary>Arrays of plain values in a binary stream, each as its length and one block.</summary>
public static class Blocks
{
    public static void Write<T>(BinaryWriter writer, ReadOnlySpan<T> values) where T : unmanaged
    {
        writer.Write(values.Length);
        writer.Write(MemoryMarshal.AsBytes(values));
    }

    public static T[] Read<T>(BinaryReader reader) where T : unmanaged
    {
        int length = reader.ReadInt32();
        if (length < 0) throw new InvalidDataException($"A block can't hold {length} values.");
        // Checked before allocating, so that a damaged length can't claim huge memory; 1000 ints
        // need 4000 bytes left. Unseekable streams fail only in ReadExactly.
        if (reader.BaseStream.CanSeek && (long)length * Unsafe.SizeOf<T>() > reader.BaseStream.Length - reader.BaseStream.Position)
            throw new EndOfStreamException($"A block of {length} values is longer than what is left of its file.");

        var values = new T[length];
        reader.BaseStream.ReadExactly(MemoryMarshal.AsBytes(values.AsSpan()));
        return values;
    }
}
