/*
 * Pins down the frame format with FrameWriter and FrameReader: a big-endian length that counts the
 * whole frame, a flag byte, a two-byte sequence, then the content. Content is compressed before
 * the writer encrypts it, with the AES session if there is one and otherwise with RSA. The reader
 * decrypts first, then unpacks, and returns null on success or an error text. Damaged input must
 * lead to such a text, not to an exception.
 */
using System.Buffers.Binary;
using System.Security.Cryptography;
using System.Text;
using KX.Network;
using Snappier;

namespace Client.Tests.Networking;

public sealed class FrameTests
{
    private const string Key = "0123456789abcdef";
    private static readonly RSA rsa = RSA.Create(1024);

    [Theory]
    [InlineData(0, 16)]
    [InlineData(15, 16)]
    [InlineData(16, 32)]
    [InlineData(200_000, 200_016)]
    public void A_request_is_encrypted_with_the_session_key_except_for_its_header(int size, int encryptedSize)
    {
        byte[] request = RandomNumberGenerator.GetBytes(size);
        byte[] frame = [.. new FrameWriter(null).Write(request, new AES(Key), encrypt: true, sequence: 0x0102)];
        // Padding adds 1 to 16 bytes, so 15 bytes become 16 but 16 become 32. The length includes
        // the 7 bytes of the header, flag 1 means encrypted, and sequence 0x0102 is stored as 1,
        // 2.
        Assert.Equal([.. Number(7 + encryptedSize), 1, 1, 2], frame[..7]);

        using var cipher = Aes.Create();
        cipher.Key = Encoding.UTF8.GetBytes(Key);
        Assert.Equal(request, cipher.DecryptEcb(frame.AsSpan(7), PaddingMode.PKCS7));
    }

    [Fact]
    public void Without_a_session_key_every_request_is_encrypted_with_the_public_key_of_the_server()
    {
        // A key of 1024 bits gives blocks of 128 bytes, and PKCS #1 padding takes at least 11 of
        // them. The 118th byte therefore needs a second block, which makes 256 bytes. The flag is
        // 1 although encrypt is false.
        byte[] request = RandomNumberGenerator.GetBytes(118);
        byte[] frame = [.. new FrameWriter(rsa).Write(request, null, encrypt: false)];
        Assert.Equal((7 + 256, 1), (frame.Length, frame[4]));
        Assert.Equal(request[..117], rsa.Decrypt(frame[7..135], RSAEncryptionPadding.Pkcs1));
        Assert.Equal(request[117..], rsa.Decrypt(frame[135..], RSAEncryptionPadding.Pkcs1));
    }

    [Theory]
    [InlineData(false, false, false)]
    [InlineData(false, true, false)]
    [InlineData(true, false, true)]
    [InlineData(true, true, true)]
    [InlineData(true, false, false)]
    [InlineData(true, true, false)]
    public void The_message_of_a_server_frame_is_decrypted_and_decompressed(bool isEncrypted, bool isCompressed, bool hasSession)
    {
        byte[] message = [0, 0, 0, 9, .. Encoding.UTF8.GetBytes(string.Concat(Enumerable.Repeat("valley ", 5000))), .. RandomNumberGenerator.GetBytes(70_000)];
        var session = hasSession ? new AES(Key) : null;
        byte[] content = isCompressed ? Snappy.CompressToArray(message) : message;
        // The writer marks the content as compressed but doesn't compress it. Plain cases get no
        // RSA key, because a key without a session would encrypt them regardless.
        byte[] frame = [.. new FrameWriter(isEncrypted ? rsa : null).Write(content, session, isEncrypted, isCompressed: isCompressed)];
        Assert.Null(new FrameReader(rsa).Read(frame, frame.Length, session, out var read));
        Assert.True(read.SequenceEqual(message));
    }

    [Theory]
    [InlineData("00000006 00 0000", "wrong length")]
    [InlineData("0000000C 00 0000 00000001", "wrong length")]
    [InlineData("0000000B 08 0000 00000001", $"{FrameReader.UnknownProtocol}1")]
    [InlineData("0000000B 0C 0000 00000001", $"{FrameReader.UnknownProtocol}1")]
    [InlineData("0000000B 02 0000 00000001", FrameReader.UnknownEncryption)]
    [InlineData("0000000B 01 0000 00000001", "not encrypted for this session")]
    [InlineData("0000000A 00 0000 000001", "holds no message")]
    [InlineData("0000000D 04 0000 FFFFFFFF0F00", "can't be unpacked")]
    [InlineData("0000000D 04 0000 050C01020304", "can't be unpacked")]
    public void An_invalid_network_frame_is_rejected_with_its_error(string bytes, string problem)
    {
        // The first row claims 6 bytes, fewer than the header has, and the second claims 12 where
        // 11 are present. The row with length 0A leaves three bytes of content, too few for the
        // four of a message id.
        byte[] frame = Convert.FromHexString(bytes.Replace(" ", ""));
        Assert.Contains(problem, new FrameReader(rsa).Read(frame, frame.Length, new AES(Key), out _));
        Assert.NotNull(new FrameReader(null).Read(frame, frame.Length, null, out _));
    }

    [Fact]
    public void A_million_damaged_network_frames_cause_no_exception()
    {
        var (session, reader, random) = (new AES(Key), new FrameReader(null), new Random(1));
        byte[] message = [0, 0, 0, 9, .. "a meadow, a mill, a meadow, a mill, a meadow"u8];
        // Bit 0 of kind selects encryption and bit 1 compression, which gives the four
        // combinations.
        byte[][] frames = [.. Enumerable.Range(0, 4).Select(kind => Write(message, session, isEncrypted: (kind & 1) != 0, isCompressed: (kind & 2) != 0))];
        byte[] damaged = new byte[256];
        int refused = 0;
        for (int i = 0; i < 1_000_000; i++)
        {
            byte[] frame = frames[i % frames.Length];
            frame.CopyTo(damaged, 0);
            int length = random.Next(4) == 0 ? random.Next(damaged.Length) : frame.Length;
            // Changes start at index 4, so they spare the length, which the next step treats
            // separately.
            for (int changes = random.Next(1, 5); changes > 0; changes--) damaged[random.Next(4, frame.Length)] = (byte)random.Next(256);
            // Most frames keep a correct length. Otherwise the code after that check would hardly be reached.
            if (random.Next(10) > 0) Number(length).CopyTo(damaged, 0);
            if (reader.Read(damaged, length, session, out var read) is not null) refused++;
            else Assert.InRange(read.Length, 4, Frame.MaxLength);
        }

        // Both outcomes must be frequent, or the run would have exercised just one path of the
        // reader.
        Assert.InRange(refused, 300_000, 900_000);
        foreach (byte[] frame in frames)
        {
            // The same reader and session still read the intact frames, so the rejected ones left
            // no harmful state behind.
            Assert.Null(reader.Read(frame, frame.Length, session, out var read));
            Assert.True(read.SequenceEqual(message));
        }
    }

    private static byte[] Write(byte[] message, AES? session, bool isEncrypted, bool isCompressed) =>
        [.. new FrameWriter(null).Write(isCompressed ? Snappy.CompressToArray(message) : message, session, isEncrypted, isCompressed: isCompressed)];

    private static byte[] Number(int value)
    {
        byte[] bytes = new byte[4];
        BinaryPrimitives.WriteInt32BigEndian(bytes, value);
        return bytes;
    }
}
