using Google.Protobuf;

namespace GameServer;

/// <summary>Parses the messages of clients without fields that the server doesn't know. It forwards many of them, and a client could put anything there for all players nearby.</summary>
internal static class Incoming
{
    public static T Parse<T>(ReadOnlySpan<byte> body) where T : IMessage<T>, new() => Parsers<T>.Parser.ParseFrom(body);

    private static class Parsers<T> where T : IMessage<T>, new()
    {
        public static readonly MessageParser<T> Parser = new MessageParser<T>(static () => new T()).WithDiscardUnknownFields(true);
    }
}
