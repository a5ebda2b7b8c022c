using System.Security.Cryptography;

namespace KX.Network;

/// <summary>Parses frames: decrypts and decompresses their messages. Invalid frames return an error, and never throw.</summary>
/// <param name="key">The private key that decrypts frames before there is a session key; null to treat encrypted ones as invalid until then.</param>
internal sealed class FrameReader(RSA? key)
{
    public const string UnknownProtocol = "搜到无法解析的协议 ";
    public const string UnknownEncryption = "未定义协议解析";

    private byte[] unpacked = new byte[64 * 1024];

    /// <summary>Reads the message of a frame, and may decrypt it in place. The message is valid until the frame changes or the next call.</summary>
    /// <returns>A description of the error in the frame; null for a valid one.</returns>
    public string? Read(byte[] frame, int length, AES? session, out ReadOnlySpan<byte> message)
    {
        message = default;
        if (length < Frame.HeaderSize || Frame.GetMessageLength(frame) != length) return $"a frame of {length} bytes has a wrong length in its header";

        int version = Frame.GetMsgVersion(frame), compress = Frame.GetMsgCompress(frame), encrypty = Frame.GetMsgEncrpty(frame);
        if (version != 0) return $"{UnknownProtocol}{version}";
        if (encrypty > 1) return $"{UnknownEncryption}  version {version} compress {compress}";

        var content = frame.AsSpan(Frame.HeaderSize, length - Frame.HeaderSize);
        if (encrypty == 1 && !TryDecrypt(frame, ref content, session)) return $"a frame of {length} bytes is not encrypted for this session";
        message = content;
        if (compress == 1 && !TryUnpack(ref message)) return $"a frame of {length} bytes can't be unpacked";
        return message.Length < Frame.NEWPKG_HEADER_ID ? $"a frame of {length} bytes holds no message" : null;
    }

    private bool TryDecrypt(byte[] frame, ref Span<byte> content, AES? session)
    {
        if (session is not null)
        {
            int size = session.Decrypt(frame, Frame.HeaderSize, content.Length);
            if (size >= 0) content = content[..size];
            return size >= 0;
        }

        try
        {
            content = key is null ? default : RsaBlocks.Decrypt(key, content);
            return key is not null;
        }
        catch (CryptographicException)
        {
            return false;
        }
    }

    private bool TryUnpack(ref ReadOnlySpan<byte> message)
    {
        if (!SnappyBlock.TryReadLength(ref message, out uint size) || size > Frame.MaxLength) return false;
        if (size > unpacked.Length) unpacked = new byte[size];
        var room = unpacked.AsSpan(0, (int)size);
        bool isWhole = SnappyBlock.TryUnpack(message, room);
        message = room;
        return isWhole;
    }
}
