using System.Security.Cryptography;

namespace KX.Network;

/// <summary>Writes messages into frames, with encryption. All frames share one buffer.</summary>
/// <param name="key">The public key that encrypts all messages until there is a session key; null to encrypt none until then.</param>
internal sealed class FrameWriter(RSA? key)
{
    private byte[] encryptBuffer = new byte[128 * 1024];

    public bool HasKey => key is not null;

    /// <summary>Returns a frame with the message, valid until the next call.</summary>
    /// <param name="encrypt">Whether to encrypt with the session key. Until there is one, the public key, if any, encrypts everything.</param>
    /// <param name="isCompressed">Whether the message is already compressed, as a Snappy block.</param>
    public ArraySegment<byte> Write(ReadOnlySpan<byte> message, AES? session, bool encrypt, ushort sequence = 0, bool isCompressed = false)
    {
        if (session is null && key is not null)
        {
            message = RsaBlocks.Encrypt(key, message);
            encrypt = true;
        }

        int room = Frame.HeaderSize + message.Length + AES.BlockSize;
        if (encryptBuffer.Length < room) encryptBuffer = new byte[room];

        message.CopyTo(encryptBuffer.AsSpan(Frame.HeaderSize));
        int size = encrypt && session is not null ? session.Encrypt(encryptBuffer, Frame.HeaderSize, message.Length) : message.Length;
        int flags = (encrypt ? Frame.Encrypted : 0) | (isCompressed ? Frame.Compressed : 0);
        Frame.WriteHeader(encryptBuffer, Frame.HeaderSize + size, flags, sequence);
        return new ArraySegment<byte>(encryptBuffer, 0, Frame.HeaderSize + size);
    }
}
