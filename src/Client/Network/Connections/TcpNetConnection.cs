/*
 * Connects to the server in the background, then passes frames in both directions through a
 * FrameStream. ConnectServer starts the attempt, whose outcome is only recorded as a stage; the
 * next OnUpdate reports success to the handler, and later ones drive the stream. Sending, updating
 * and closing share one lock, under which a socket error ends the connection and notifies the
 * handler. A failed attempt is visible only through HasFailed.
 */
using System.Net;
using System.Net.Sockets;
using KX.Utility;

namespace KX.Network;

/// <summary>A TCP connection to the game server.</summary>
public sealed class TcpNetConnection(INetworkEventHandler eventHandler) : INetworkConnection
{
    /// <summary>
    /// Reentrant, so the handler, which OnUpdate and failed sends call while holding it, can send
    /// or close on the same thread.
    /// </summary>
    private readonly Lock gate = new();
    private readonly CancellationTokenSource cancellation = new();
    private FrameStream? stream;
    private Stage stage;

    private enum Stage
    {
        /// <summary>
        /// Must stay first: as the zero value, it is the initial stage.
        /// </summary>
        Connecting,

        /// <summary>Connected, but the handler has not been notified yet.</summary>
        Reached,
        Connected,

        /// <summary>The server could not be reached.</summary>
        Failed,
        Closed,
    }

    public void ConnectServer(string ip, uint port) => _ = ConnectAsync(ip, (int)port);

    public void SendDataReliable(byte[] buffer, int length)
    {
        lock (gate)
        {
            if (!HasConnected()) return;
            stream!.Send(buffer.AsSpan(0, length));
            EndOnError(stream.Flush());
        }
    }

    /// <summary>Sends reliably, since TCP has no other mode.</summary>
    public void SendDataUnreliable(byte[] buffer, int length) => SendDataReliable(buffer, length);

    public void OnUpdate()
    {
        lock (gate)
        {
            if (stage == Stage.Reached)
            {
                // Set before the call, so that a Close inside the handler isn't overwritten.
                stage = Stage.Connected;
                eventHandler.OnConnected(this);
            }
            else if (stage == Stage.Connected)
            {
                EndOnError(stream!.Update());
            }
        }
    }

    public void Close()
    {
        GameLog.Log("socket Close!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!!");
        lock (gate) End();
    }

    /// <summary>Has no effect: TCP has its own timeout.</summary>
    public void SetTimeout(uint min, uint max)
    {
    }

    /// <summary>Returns <see cref="NetworkManager.MAX_NETWORK_DELAY"/>, since the round-trip time of a TCP connection is not available.</summary>
    public uint GetNetworkDelay() => NetworkManager.MAX_NETWORK_DELAY;

    /// <summary>
    /// Includes Reached, so data can be sent before the handler hears of the connection.
    /// </summary>
    public bool HasConnected() => stage is Stage.Reached or Stage.Connected;

    public bool HasFailed() => stage == Stage.Failed;

    private async Task ConnectAsync(string ip, int port)
    {
        var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
        try
        {
            var addresses = await Dns.GetHostAddressesAsync(ip, cancellation.Token).ConfigureAwait(false);
            GameLog.Log($"ConnectServer ip:{ip} port:{port} isIp:{IPAddress.TryParse(ip, out _)}  mIsInIp4：{addresses[0].AddressFamily == AddressFamily.InterNetwork} ipAddress:{addresses[0]}");
            await socket.ConnectAsync(addresses, port, cancellation.Token).ConfigureAwait(false);
            Begin(new FrameStream(socket, Frame.MaxLength, (frame, length) => eventHandler.OnData(this, frame, length)));
        }
        catch (Exception exception)
        {
            socket.Dispose();
            // Close cancels the attempt, which is then neither logged nor counted as failed.
            if (cancellation.IsCancellationRequested) return;
            GameLog.LogError($"The server {ip}:{port} can't be reached: {exception.Message}");
            Fail();
        }
    }

    private void Begin(FrameStream reached)
    {
        lock (gate)
        {
            stream = reached;
            // Close may have come just after the socket connected, when cancelling had no effect
            // and End found no stream to dispose.
            if (stage == Stage.Closed) reached.Dispose();
            else stage = Stage.Reached;
        }
    }

    private void Fail()
    {
        lock (gate)
            if (stage == Stage.Connecting) stage = Stage.Failed;
    }

    private void EndOnError(SocketError result)
    {
        if (result == SocketError.Success) return;
        // Comes first, so the handler already sees HasConnected as false. For a reset connection
        // it receives 10054, the value of SocketError.ConnectionReset.
        End();
        GameLog.LogWarning($"The connection to the server is lost: {result}.");
        eventHandler.OnDisconnected(this, (int)result);
    }

    private void End()
    {
        stage = Stage.Closed;
        cancellation.Cancel();
        stream?.Dispose();
    }
}
