using System.Buffers.Binary;

namespace KX.Network;

/// <summary>The format of frames between game and server: a header, then the message. Numbers are big-endian.</summary>
internal static class Frame
{
    /// <summary>The size in bytes of the first header field, which contains the length of the whole frame.</summary>
    public const int NEWPKG_HEADER_LENGTH = 4;

    /// <summary>The size in bytes of the header field with the version and the flags.</summary>
    public const int NEWPKG_HEADER_VERSION = 1;

    /// <summary>The size in bytes of the sequence number. Scripts set it for sent messages; in received ones it is ignored.</summary>
    public const int NEWPKG_HEADER_SEQ = 2;
    public const int HeaderSize = NEWPKG_HEADER_LENGTH + NEWPKG_HEADER_VERSION + NEWPKG_HEADER_SEQ;

    /// <summary>The size in bytes of the message id, with which every message begins.</summary>
    public const int NEWPKG_HEADER_ID = 4;

    /// <summary>The maximum length of a frame in bytes, far above that of any message. A longer one ends a TCP connection.</summary>
    public const int MaxLength = 1 << 20;

    /// <summary>A flag: the message is encrypted.</summary>
    public const int Encrypted = 1;

    /// <summary>A flag: the message is a Snappy block.</summary>
    public const int Compressed = 1 << 2;

    /// <summary>The first byte of a reliable UDP packet from the server if the frame after it is not compressed with zlib.</summary>
    public const byte UncompressedMark = (byte)'0';

    public static int GetMessageLength(ReadOnlySpan<byte> frame) => BinaryPrimitives.ReadInt32BigEndian(frame);

    public static int GetMsgVersion(ReadOnlySpan<byte> frame) => frame[NEWPKG_HEADER_LENGTH] >> 3;

    public static int GetMsgCompress(ReadOnlySpan<byte> frame) => (frame[NEWPKG_HEADER_LENGTH] >> 2) & 3;

    public static int GetMsgEncrpty(ReadOnlySpan<byte> frame) => frame[NEWPKG_HEADER_LENGTH] & 3;

    public static void WriteHeader(Span<byte> frame, int length, int flags, ushort sequence)
    {
        BinaryPrimitives.WriteInt32BigEndian(frame, length);
        frame[NEWPKG_HEADER_LENGTH] = (byte)flags;
        BinaryPrimitives.WriteUInt16BigEndian(frame[(NEWPKG_HEADER_LENGTH + NEWPKG_HEADER_VERSION)..], sequence);
    }
}
