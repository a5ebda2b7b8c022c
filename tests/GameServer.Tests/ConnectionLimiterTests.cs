using System.Net;
using System.Net.Sockets;
using UpdateServer;

namespace GameServer.Tests;

public sealed class ConnectionLimiterTests
{
    private readonly CancellationToken cancellation = TestContext.Current.CancellationToken;

    [Fact]
    public async Task Connections_over_the_total_limit_wait_until_another_one_ends()
    {
        await using var limiter = new ConnectionLimiter(1, 1);
        await limiter.BindAsync(new IPEndPoint(IPAddress.Loopback, 0), cancellation);
        using Socket first = Connect(limiter, "127.0.0.1"), second = Connect(limiter, "127.0.0.1");
        var accepted = await limiter.AcceptAsync(cancellation);
        var next = limiter.AcceptAsync(cancellation).AsTask();
        await Task.Delay(100, cancellation);
        Assert.False(next.IsCompleted);
        await accepted!.DisposeAsync();
        Assert.Equal(((IPEndPoint)second.LocalEndPoint!).Port, ((IPEndPoint)(await next)!.RemoteEndPoint!).Port);
    }

    [Fact]
    public async Task The_listener_can_be_closed_while_the_total_limit_is_reached()
    {
        await using var limiter = new ConnectionLimiter(1, 1);
        await limiter.BindAsync(new IPEndPoint(IPAddress.Loopback, 0), cancellation);
        using var only = Connect(limiter, "127.0.0.1");
        await limiter.AcceptAsync(cancellation);
        var last = limiter.AcceptAsync(cancellation).AsTask();
        await limiter.UnbindAsync(cancellation);
        Assert.Null(await last);
    }

    /// <summary>127.0.0.1 is exempt from the limit for each address.</summary>
    /// <param name="keepsOneFree">Whether a connection that takes the last slot closes an old one. Otherwise, later ones wait.</param>
    /// <param name="clients">The last number of the address 127.0.0.x for each connection, in the order of connecting.</param>
    /// <param name="closed">The indices of the connections that have to be closed.</param>
    [Theory]
    [InlineData(9, 2, false, new[] { 2, 3, 2, 2, 2 }, new[] { 0, 2 })]
    [InlineData(9, 2, false, new[] { 1, 1, 1 }, new int[0])]
    [InlineData(4, 9, true, new[] { 3, 2, 2, 4 }, new[] { 1 })]
    public async Task A_new_connection_at_a_limit_closes_the_oldest_one_of_its_address_or_of_the_address_with_the_most_connections(int maxConnections, int maxPerAddress, bool keepsOneFree, int[] clients, int[] closed)
    {
        await using var limiter = new ConnectionLimiter(maxConnections, maxPerAddress) { ExemptsLoopback = true, KeepsOneFree = keepsOneFree };
        // Like the update server: one socket for IPv4 and IPv6.
        await limiter.BindAsync(new IPEndPoint(IPAddress.IPv6Any, 0), cancellation);
        var sockets = new List<Socket>();
        foreach (int client in clients)
        {
            sockets.Add(Connect(limiter, $"127.0.0.{client}"));
            await limiter.AcceptAsync(cancellation);
        }

        Assert.All(closed, i => Assert.True(sockets[i].Poll(TimeSpan.FromSeconds(10), SelectMode.SelectRead)));
        Assert.Equal(closed.Length, sockets.Count(static socket => socket.Poll(0, SelectMode.SelectRead)));
        sockets.ForEach(static socket => socket.Dispose());
    }

    private static Socket Connect(ConnectionLimiter limiter, string address)
    {
        var socket = new Socket(AddressFamily.InterNetwork, SocketType.Stream, ProtocolType.Tcp);
        socket.Bind(new IPEndPoint(IPAddress.Parse(address), 0));
        socket.Connect(IPAddress.Loopback, ((IPEndPoint)limiter.EndPoint).Port);
        return socket;
    }
}
