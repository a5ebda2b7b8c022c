namespace KX.Network;

/// <summary>A transport connection to the game server. Not reusable: create a new instance to reconnect.</summary>
/// <remarks>The main thread connects, sends and closes, while one other thread calls <see cref="OnUpdate"/>.</remarks>
public interface INetworkConnection
{
    /// <summary>Starts to connect to the server. The handler is notified when the connection is established.</summary>
    void ConnectServer(string ip, uint port);

    void SendDataReliable(byte[] buffer, int length);

    /// <summary>Sends data that may be lost, which reduces the latency. Over TCP, it is sent reliably.</summary>
    void SendDataUnreliable(byte[] buffer, int length);

    /// <summary>Sends pending data, and notifies the handler of events and received frames.</summary>
    void OnUpdate();

    /// <summary>Closes the connection, without notifying the handler.</summary>
    void Close();

    /// <summary>
    /// Sets the time without an answer after which the connection is lost, in milliseconds. It is between <paramref name="min"/> and
    /// <paramref name="max"/>, depending on earlier response times. Has no effect over TCP, or before <see cref="HasConnected"/>.
    /// </summary>
    void SetTimeout(uint min, uint max);

    /// <summary>Returns the round-trip time in milliseconds; <see cref="NetworkManager.MAX_NETWORK_DELAY"/> if it is unknown.</summary>
    uint GetNetworkDelay();

    bool HasConnected();

    /// <summary>
    /// Whether the attempt to connect has failed. The handler is not notified of that. Over reliable UDP, a server that doesn't answer counts as a
    /// lost connection instead.
    /// </summary>
    bool HasFailed();
}
