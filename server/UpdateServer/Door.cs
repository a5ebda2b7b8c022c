/*
 * Wraps Kestrel's socket transport so that a slot is taken before each accept and given back when
 * that connection closes. BindAsync must run first, since it sets the inner listener.
 */
using System.Net;
using Microsoft.AspNetCore.Connections;
using Microsoft.AspNetCore.Server.Kestrel.Transport.Sockets;
using Microsoft.Extensions.Logging.Abstractions;
using Microsoft.Extensions.Options;

namespace UpdateServer;

/// <summary>Lets so many connections in at once. The others wait outside, where they take none of the files that the system lets a program open.</summary>
internal sealed class Door(int places) : IConnectionListenerFactory, IConnectionListener
{
    private readonly SocketTransportFactory sockets = new(Options.Create(new SocketTransportOptions()), NullLoggerFactory.Instance);
    private readonly SemaphoreSlim free = new(places);
    private readonly CancellationTokenSource closing = new();
    private IConnectionListener listener = null!;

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
            // Comes before the accept, so that a connection without a slot stays in the listen
            // backlog. With two places, a third call waits here until one of the two connections
            // closes.
            await free.WaitAsync(closing.Token);
        }
        catch (OperationCanceledException)
        {
            // Null tells Kestrel to stop accepting.
            return null;
        }

        var newcomer = await listener.AcceptAsync(cancellationToken);
        newcomer?.ConnectionClosed.Register(() => free.Release());
        return newcomer;
    }

    public ValueTask UnbindAsync(CancellationToken cancellationToken = default)
    {
        // Wakes an accept that waits for a slot, which could otherwise last until a client
        // disconnects.
        closing.Cancel();
        return listener.UnbindAsync(cancellationToken);
    }

    public ValueTask DisposeAsync() => listener.DisposeAsync();
}
