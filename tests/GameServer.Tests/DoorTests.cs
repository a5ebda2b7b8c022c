/*
 * Checks that a door with one place lets the second client in only after the first guest is
 * disposed, and that unbinding ends a waiting accept with null.
 */
using System.Net;
using System.Net.Sockets;
using UpdateServer;

namespace GameServer.Tests;

public sealed class DoorTests
{
    [Fact]
    public async Task Whoever_finds_no_place_waits_until_somebody_goes()
    {
        await using var door = new Door(places: 1);
        await door.BindAsync(new IPEndPoint(IPAddress.Loopback, 0), TestContext.Current.CancellationToken);
        using TcpClient first = new(), second = new();
        foreach (var client in (TcpClient[])[first, second]) await client.ConnectAsync((IPEndPoint)door.EndPoint, TestContext.Current.CancellationToken);
        var guest = await door.AcceptAsync(TestContext.Current.CancellationToken);
        var next = door.AcceptAsync(TestContext.Current.CancellationToken).AsTask();
        // The second client is already connected, because the system completes connections before
        // they are accepted. What it lacks is a place.
        await Task.Delay(100, TestContext.Current.CancellationToken);
        Assert.False(next.IsCompleted);
        await guest!.DisposeAsync();
        // The port on the client's side tells which client was accepted.
        Assert.Equal(((IPEndPoint)second.Client.LocalEndPoint!).Port, ((IPEndPoint)(await next)!.RemoteEndPoint!).Port);

        // It closes also while somebody is inside.
        var last = door.AcceptAsync(TestContext.Current.CancellationToken).AsTask();
        await door.UnbindAsync(TestContext.Current.CancellationToken);
        Assert.Null(await last);
    }
}
