using Google.Protobuf;

namespace GameServer;

/// <summary>
/// Parses the messages of clients. Drops unknown fields: the server forwards many messages to other players, and a client could send them
/// anything there.
/// </summary>
internal static class Incoming
{
    public static T Parse<T>(ReadOnlySpan<byte> body) where T : IMessage<T>, new() => Parsers<T>.Parser.ParseFrom(body);

    private static class Parsers<T> where T : IMessage<T>, new()
    {
        public static readonly MessageParser<T> Parser = new MessageParser<T>(static () => new T()).WithDiscardUnknownFields(true);
    }
}
