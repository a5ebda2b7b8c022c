using System.Net;
using System.Net.Sockets;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Options;

namespace UpdateServer;

/// <summary>Limits the number of accepted connections, in total and from one address.</summary>
/// <remarks>
/// A new connection from an address at its limit closes the oldest one from there. So a single address can't keep out the clients of others.
/// At the total limit, new connections wait in the listen backlog, where they use no file descriptors.
/// </remarks>
internal sealed class ConnectionLimiter(int maxConnections, int maxPerAddress) : IConnectionListenerFactory, IConnectionListener
{
    /// <summary>The send buffer of each connection, in bytes. By default, the system uses up to 4 MB for a client that reads slowly.</summary>
    private const int SendBufferSize = 128 * 1024;

    /// <summary>Each connection's write buffer in this process, for data that waits for the send buffer, in bytes. By default, 64 KB.</summary>
    private const int WriteBufferSize = 16 * 1024;

    private readonly SocketTransportFactory sockets = new(
        Options.Create(new SocketTransportOptions { CreateBoundListenSocket = Bind, MaxWriteBufferSize = WriteBufferSize }), NullLoggerFactory.Instance);
    private readonly SemaphoreSlim freeSlots = new(maxConnections);
    private readonly CancellationTokenSource closing = new();

    /// <summary>The open connections of each address, the oldest first.</summary>
    private readonly Dictionary<IPAddress, List<ConnectionContext>> connections = [];
    private IConnectionListener listener = null!;

    /// <summary>
    /// Whether 127.0.0.1 and ::1 may have any number of connections. Needed behind a reverse proxy on this machine: all clients arrive from
    /// there.
    /// </summary>
    public bool ExemptsLoopback { get; init; }

    /// <summary>
    /// Whether to keep one slot free. When a connection takes the last one, the address with the most connections loses its oldest. Only for
    /// short requests: downloads would be interrupted whenever many clients connect.
    /// </summary>
    public bool KeepsOneFree { get; init; }

    public EndPoint EndPoint => listener.EndPoint;

    public async ValueTask<IConnectionListener> BindAsync(EndPoint endpoint, CancellationToken cancellationToken = default)
    {
        listener = await sockets.BindAsync(endpoint, cancellationToken);
        return this;
    }

    public async ValueTask<ConnectionContext?> AcceptAsync(CancellationToken cancellationToken = default)
    {
        try
        {
            await freeSlots.WaitAsync(closing.Token);
        }
        catch (OperationCanceledException)
        {
            return null;
        }

        if (await listener.AcceptAsync(cancellationToken) is not { } connection) return null;
        var client = ClientOf(((IPEndPoint)connection.RemoteEndPoint!).Address);
        Add(connection, client)?.Abort();
        connection.ConnectionClosed.Register(() =>
        {
            Remove(connection, client);
            freeSlots.Release();
        });
        return connection;
    }

    public ValueTask UnbindAsync(CancellationToken cancellationToken = default)
    {
        closing.Cancel();
        return listener.UnbindAsync(cancellationToken);
    }

    public ValueTask DisposeAsync() => listener.DisposeAsync();

    /// <summary>Returns a socket to listen on an endpoint. Accepted connections inherit its send buffer size.</summary>
    private static Socket Bind(EndPoint endpoint)
    {
        var socket = SocketTransportOptions.CreateDefaultBoundListenSocket(endpoint);
        socket.SendBufferSize = SendBufferSize;
        return socket;
    }

    /// <summary>
    /// Returns the address by which connections are counted: for IPv6 the 64-bit network, since one machine can use all of its addresses.
    /// </summary>
    private static IPAddress ClientOf(IPAddress address)
    {
        if (address.IsIPv4MappedToIPv6) return address.MapToIPv4();
        if (address.AddressFamily == AddressFamily.InterNetwork || IPAddress.IsLoopback(address)) return address;
        byte[] network = address.GetAddressBytes();
        network.AsSpan(8).Clear();
        return new IPAddress(network);
    }

    /// <summary>Registers a new connection. Returns an old one to close if there are too many, else null.</summary>
    private ConnectionContext? Add(ConnectionContext connection, IPAddress client)
    {
        lock (connections)
        {
            bool isOverLimit = CountOf(client) >= maxPerAddress && !(ExemptsLoopback && (client.Equals(IPAddress.Loopback) || client.Equals(IPAddress.IPv6Loopback)));
            var shortened = isOverLimit ? client : KeepsOneFree && freeSlots.CurrentCount == 0 ? connections.Keys.MaxBy(CountOf) : null;
            var oldest = shortened is null ? null : connections[shortened][0];
            if (oldest is not null) Remove(oldest, shortened!);
            if (!connections.TryGetValue(client, out var own)) connections.Add(client, own = []);
            own.Add(connection);
            return oldest;
        }

        int CountOf(IPAddress client) => connections.TryGetValue(client, out var own) ? own.Count : 0;
    }

    private void Remove(ConnectionContext connection, IPAddress client)
    {
        lock (connections)
        {
            if (connections.TryGetValue(client, out var own) && own.Remove(connection) && own.Count == 0) connections.Remove(client);
        }
    }
}
