using System.Buffers.Binary;
using GameServer.Messages;
using Google.Protobuf;
using KX.Network;
using Snappier;

namespace GameServer;

/// <summary>
/// A serialized message, compressed if it is long. It can be sent to any number of players: only the encryption differs between them.
/// </summary>
internal sealed class Packet
{
    private const int WorthCompressing = 256;

    private static readonly Dictionary<string, MessageId> ids = Enum.GetValues<MessageId>().ToDictionary(static id => id.ToString());

    public Packet(IMessage message)
    {
        byte[] bytes = new byte[Frame.NEWPKG_HEADER_ID + message.CalculateSize()];
        BinaryPrimitives.WriteInt32BigEndian(bytes, (int)ids[message.Descriptor.Name]);
        message.WriteTo(bytes.AsSpan(Frame.NEWPKG_HEADER_ID));
        IsCompressed = bytes.Length > WorthCompressing;
        Bytes = IsCompressed ? Snappy.CompressToArray(bytes) : bytes;
    }

    public byte[] Bytes { get; }

    public bool IsCompressed { get; }
}
