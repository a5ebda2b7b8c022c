using System.Buffers.Binary;

namespace KX.Network;

/// <summary>The form of all that the game and its server tell each other: a header, then the message. Numbers are big-endian.</summary>
internal static class Frame
{
    // The fields of the header, in bytes: the length of the whole frame, its flags, and a number that means something to scripts only.
    public const int NEWPKG_HEADER_LENGTH = 4;
    public const int NEWPKG_HEADER_VERSION = 1;
    public const int NEWPKG_HEADER_SEQ = 2;
    public const int HeaderSize = NEWPKG_HEADER_LENGTH + NEWPKG_HEADER_VERSION + NEWPKG_HEADER_SEQ;

    /// <summary>What every message begins with: the id that tells its kind.</summary>
    public const int NEWPKG_HEADER_ID = 4;

    /// <summary>Messages stay far below this. Whoever announces more is no server of this game.</summary>
    public const int MaxLength = 1 << 20;

    /// <summary>A value of the flags: the message is encrypted.</summary>
    public const int Encrypted = 1;

    /// <summary>A value of the flags: the message is a snappy block.</summary>
    public const int Compressed = 1 << 2;

    /// <summary>Stands in front of a frame that the server sends as it is over reliable UDP. Behind any other mark the frame is packed.</summary>
    public const byte PlainMark = (byte)'0';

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
