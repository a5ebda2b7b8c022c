using System.Buffers.Binary;
using Google.Protobuf;

namespace Scripting.Protocol;

/// <summary>Reads the wire format of protocol buffers. Throws when the data is cut off or invalid, and never reads beyond its end.</summary>
internal ref struct WireReader(ReadOnlySpan<byte> data)
{
    private ReadOnlySpan<byte> left = data;

    public readonly bool IsAtEnd => left.IsEmpty;

    /// <summary>The number of bytes left to read.</summary>
    public readonly int Remaining => left.Length;

    public ulong ReadVarint()
    {
        ulong value = 0;
        for (int i = 0; i < 10 && i < left.Length; i++)
        {
            value |= (ulong)(left[i] & 0x7F) << (i * 7);
            if (left[i] >= 0x80) continue;
            left = left[(i + 1)..];
            return value;
        }

        throw new InvalidDataException(left.Length < 10 ? "it is truncated" : "a varint in it is too long");
    }

    public uint ReadFixed32() => BinaryPrimitives.ReadUInt32LittleEndian(Take(4));

    public ulong ReadFixed64() => BinaryPrimitives.ReadUInt64LittleEndian(Take(8));

    /// <summary>Reads a length-prefixed block: a string, a message, or packed values.</summary>
    public ReadOnlySpan<byte> ReadBlock()
    {
        ulong length = ReadVarint();
        return length <= (ulong)left.Length ? Take((int)length) : throw new InvalidDataException("it is truncated");
    }

    /// <summary>Skips the value of an unknown field.</summary>
    public void Skip(uint tag)
    {
        switch (WireFormat.GetTagWireType(tag))
        {
            case WireFormat.WireType.Varint: ReadVarint(); break;
            case WireFormat.WireType.Fixed32: Take(4); break;
            case WireFormat.WireType.Fixed64: Take(8); break;
            case WireFormat.WireType.LengthDelimited: ReadBlock(); break;
            default: throw new InvalidDataException("it has a field with an unsupported wire type");
        }
    }

    private ReadOnlySpan<byte> Take(int count)
    {
        if (count > left.Length) throw new InvalidDataException("it is truncated");
        var taken = left[..count];
        left = left[count..];
        return taken;
    }
}
