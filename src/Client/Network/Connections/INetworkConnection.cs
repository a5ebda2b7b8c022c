namespace KX.Network;

/// <summary>A transport connection to the game server. Not reusable: create a new instance to reconnect.</summary>
/// <remarks>The main thread connects, sends and closes, while one other thread calls <see cref="OnUpdate"/>.</remarks>
public interface INetworkConnection
{
    /// <summary>Starts to connect to the server. The handler is notified when the connection is established.</summary>
    void ConnectServer(string ip, uint port);

    void SendDataReliable(byte[] buffer, int length);

    /// <summary>Sends data that may be lost, where that reduces the latency.</summary>
    void SendDataUnreliable(byte[] buffer, int length);

    /// <summary>Sends pending data, and notifies the handler of events.</summary>
    void OnUpdate();

    /// <summary>Closes the connection, without notifying the handler.</summary>
    void Close();

    /// <summary>Sets the timeout in milliseconds after which a silent server counts as lost, unless the transport has its own timeout.</summary>
    void SetTimeout(uint min, uint max);

    /// <summary>Returns the round-trip time in milliseconds.</summary>
    uint GetNetworkDelay();

    bool HasConnected();

    /// <summary>Whether the server could not be reached. The connection doesn't try again, and the handler is not notified.</summary>
    bool HasFailed();
}
