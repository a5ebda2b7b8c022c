using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;

namespace Framework;

/// <summary>The byte buffer of a binary archive. Reads and writes values in little-endian byte order.</summary>
/// <remarks>
/// Reading past the end of the storage is no error: numbers keep their value, and strings become empty. Only <see cref="Read"/> stops at the end of
/// the valid data.
/// </remarks>
public sealed class CSerialzieStream : ArchiveBuffer
{
    private static readonly bool bLittleByte = BitConverter.IsLittleEndian;

    public CSerialzieStream(SerializeType arType) => ResetStream(arType);

    public CSerialzieStream(SerializeType arType, byte[]? buffer, int nBufSize) => ResetStream(arType, buffer, nBufSize);

    public bool CanWrite => !CanRead;

    public long Length => m_nSize;

    public long Position
    {
        get => m_nPos;
        set => Seek(value, SeekOrigin.Begin);
    }

    /// <summary>Sets the mode, and the position and length to 0. The old bytes remain, but <see cref="Read"/> ignores them.</summary>
    public void ResetStream(SerializeType arType)
    {
        Flush();
        m_arType = arType;
    }

    /// <summary>Resets the stream to the given data. For reading, the array itself is used; for writing, a copy.</summary>
    /// <param name="nBufSize">The number of bytes to use from the start of the buffer. Without a buffer, the data is as many zeros.</param>
    public void ResetStream(SerializeType arType, byte[]? buffer, int nBufSize)
    {
        ArgumentOutOfRangeException.ThrowIfNegative(nBufSize);
        if (buffer is not null) ArgumentOutOfRangeException.ThrowIfGreaterThan(nBufSize, buffer.Length);

        m_pData = arType == SerializeType.read && buffer is not null ? buffer : new byte[nBufSize];
        if (m_pData != buffer) buffer.AsSpan(0, buffer is null ? 0 : nBufSize).CopyTo(m_pData);
        m_nSize = m_nSizeMax = nBufSize;
        m_nPos = 0;
        m_arType = arType;
    }

    /// <summary>Returns the position, not the length of the data: without a seek, the number of bytes read or written so far.</summary>
    public override int GetBufferSize() => m_nPos;

    // ---- Numbers, flags, colours -----------------------------------------------------------------------------

    public void ReadInt<T>(ref T value) where T : unmanaged, INumber<T>
    {
        if (!TryTake(Unsafe.SizeOf<T>(), out var bytes)) return;
        value = MemoryMarshal.Read<T>(bytes);
        ConvertByteOrder(new Span<T>(ref value));
    }

    public void ReadInt(ref bool value)
    {
        if (TryTake(1, out var bytes)) value = bytes[0] != 0;
    }

    public void ReadInt(ref Color32 value)
    {
        if (TryTake(4, out var bytes)) value = new Color32(R: bytes[1], G: bytes[2], B: bytes[3], A: bytes[0]);
    }

    public void WriteInt<T>(T value) where T : unmanaged, INumber<T>
    {
        ConvertByteOrder(new Span<T>(ref value));
        MemoryMarshal.Write(Claim(Unsafe.SizeOf<T>()), value);
    }

    public void WriteInt(bool value) => Claim(1)[0] = value ? (byte)1 : (byte)0;

    public void WriteInt(Color32 value) => Put([value.A, value.R, value.G, value.B]);

    // ---- Strings ---------------------------------------------------------------------------------------------

    public void ReadString(ref string value)
    {
        int length = 0;
        ReadInt(ref length);
        value = length > 0 && TryTake(length, out var bytes) ? Encoding.UTF8.GetString(bytes) : "";
    }

    public void WriteString(string? value)
    {
        int length = Encoding.UTF8.GetByteCount(value ?? "");
        WriteInt(length);
        Encoding.UTF8.GetBytes(value, Claim(length));
    }

    /// <summary>Reads a string from a field of a fixed number of bytes, up to its first zero.</summary>
    public void ReadStringUTF8(ref string value, int nLen)
    {
        var field = TakeField(nLen);
        int end = field.IndexOf((byte)0);
        value = Encoding.UTF8.GetString(end < 0 ? field : field[..end]);
    }

    public void WriteStringUTF8(string? value, int nSize) => WriteField(Encoding.UTF8.GetBytes(value ?? ""), nSize);

    /// <summary>Reads a string from a field of a fixed number of 4-byte characters, up to its first zero.</summary>
    public void ReadStringUTF32(ref string value, int nLen)
    {
        var field = TakeField(nLen * 4L);
        int end = MemoryMarshal.Cast<byte, int>(field).IndexOf(0);
        value = Encoding.UTF32.GetString(end < 0 ? field : field[..(end * 4)]);
    }

    public void WriteStringUTF32(string? value, int nSize) => WriteField(Encoding.UTF32.GetBytes(value ?? ""), checked(nSize * 4));

    /// <summary>Appends the string's UTF-8 bytes without a length prefix: the reader must know their number.</summary>
    public void PushTextString(string? value) => Encoding.UTF8.GetBytes(value, Claim(Encoding.UTF8.GetByteCount(value ?? "")));

    public void PushTextString(byte[]? value) => Put(value);

    // ---- Arrays: a count, then the elements. An empty one reads back as null ---------------------------------

    public void ReadIntArray<T>(ref T[]? value) where T : unmanaged, INumber<T>
    {
        int count = ReadCount();
        value = null;
        if (count < 1 || !TryTake((long)count * Unsafe.SizeOf<T>(), out var bytes)) return;
        value = MemoryMarshal.Cast<byte, T>(bytes).ToArray();
        ConvertByteOrder<T>(value);
    }

    public void ReadIntArray(ref Color32[]? value)
    {
        int count = ReadCount();
        value = count >= 1 && count * 4L <= BytesLeft ? new Color32[count] : null;
        for (int i = 0; i < value?.Length; i++) ReadInt(ref value[i]);
    }

    public void ReadIntArray(ref string[]? value)
    {
        int count = ReadCount();
        value = count >= 1 && count * 4L <= m_nSizeMax ? new string[count] : null;
        for (int i = 0; i < value?.Length; i++) ReadString(ref value[i]);
    }

    public void ReadIntArray(ref Vector3[]? value)
    {
        int count = ReadCount();
        value = count >= 1 && count * 12L <= m_nSizeMax ? new Vector3[count] : null;
        foreach (ref float component in MemoryMarshal.Cast<Vector3, float>(value.AsSpan())) ReadInt(ref component);
    }

    public void WriteIntArray<T>(T[]? value) where T : unmanaged, INumber<T>
    {
        WriteInt(value?.Length ?? 0);
        var elements = MemoryMarshal.Cast<byte, T>(Claim(checked((value?.Length ?? 0) * Unsafe.SizeOf<T>())));
        value.CopyTo(elements);
        ConvertByteOrder(elements);
    }

    public void WriteIntArray(Color32[]? value)
    {
        WriteInt(value?.Length ?? 0);
        foreach (var color in value.AsSpan()) WriteInt(color);
    }

    public void WriteIntArray(string[]? value)
    {
        WriteInt(value?.Length ?? 0);
        foreach (string text in value.AsSpan()) WriteString(text);
    }

    public void WriteIntArray(Vector3[]? value)
    {
        WriteInt(value?.Length ?? 0);
        foreach (float component in MemoryMarshal.Cast<Vector3, float>(value.AsSpan())) WriteInt(component);
    }

    /// <summary>Reads <paramref name="nLen"/> bytes, or those left, into the array. It must be long enough; a null one is created.</summary>
    public void ReadArray(ref byte[]? value, int nLen)
    {
        value ??= new byte[nLen];
        int count = (int)Math.Min(nLen, BytesLeft);
        if (TryTake(count, out var bytes)) bytes.CopyTo(value);
    }

    /// <summary>Writes bytes as a field of exactly the given size, cut off or padded with zeros. Null writes only zeros.</summary>
    public void WriteArray(byte[]? value, int nLen) => WriteField(value, nLen);

    // ---- As a plain stream of bytes --------------------------------------------------------------------------

    public int Read(byte[] buffer, int offset, int count)
    {
        count = Math.Max(0, Math.Min(count, m_nSize - m_nPos));
        CopyArray(m_pData, m_nPos, buffer, offset, count);
        m_nPos += count;
        return count;
    }

    public void Write(byte[] buffer, int offset, int count) => Put(buffer.AsSpan(offset, count));

    /// <summary>
    /// Moves the position, at most to the end of the buffer. When writing, this extends the data if necessary. From the end of the data, a positive
    /// offset counts backwards.
    /// </summary>
    public long Seek(long offset, SeekOrigin origin)
    {
        long target = origin switch
        {
            SeekOrigin.Begin => offset,
            SeekOrigin.Current => m_nPos + offset,
            SeekOrigin.End => m_nSize - offset,
            _ => m_nPos,
        };
        m_nPos = (int)Math.Clamp(target, 0, m_nSizeMax);
        if (CanWrite) m_nSize = Math.Max(m_nSize, m_nPos);
        return m_nPos;
    }

    public void SetLength(long value)
    {
        m_nSize = (int)Math.Clamp(value, 0, m_nSizeMax);
        m_nPos = Math.Min(m_nPos, m_nSize);
    }

    public static void CopyArray(byte[] src, int nSrcOffset, byte[] des, int nDesOffset, int count) =>
        src.AsSpan(nSrcOffset, count).CopyTo(des.AsSpan(nDesOffset));

    // ---- Bounds checks and byte order ------------------------------------------------------------------------

    /// <summary>The number of bytes that can still be read. Negative after a fixed-size field that reached past the end.</summary>
    private long BytesLeft => (long)m_nSizeMax - m_nPos;

    private int ReadCount()
    {
        int count = 0;
        ReadInt(ref count);
        return count;
    }

    private bool TryTake(long count, out ReadOnlySpan<byte> bytes)
    {
        bytes = default;
        if (count < 0 || count > BytesLeft) return false;
        bytes = m_pData.AsSpan(m_nPos, (int)count);
        m_nPos += (int)count;
        return true;
    }

    /// <summary>Returns a whole fixed-size field, or nothing if it reaches past the end. Advances past it in both cases.</summary>
    private ReadOnlySpan<byte> TakeField(long size)
    {
        if (size < 0) return default;
        if (!TryTake(size, out var field)) m_nPos = (int)Math.Min(m_nPos + size, int.MaxValue);
        return field;
    }

    private void WriteField(ReadOnlySpan<byte> content, int size)
    {
        var field = Claim(Math.Max(0, size));
        content = content[..Math.Min(content.Length, field.Length)];
        content.CopyTo(field);
        field[content.Length..].Clear();
    }

    /// <summary>Converts values in place between the machine's byte order and the archive's.</summary>
    private static void ConvertByteOrder<T>(Span<T> values) where T : unmanaged
    {
        if (bLittleByte) return;
        foreach (ref var value in values) MemoryMarshal.AsBytes(new Span<T>(ref value)).Reverse();
    }
}
