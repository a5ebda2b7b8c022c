namespace KX.Network;

/// <summary>A way to the server. It serves one connection, from its making to its loss.</summary>
/// <remarks>The main thread connects, sends and closes; one other thread calls <see cref="OnUpdate"/> all the while.</remarks>
public interface INetworkConnection
{
    /// <summary>Sets out for the server. A handler is told when it is reached.</summary>
    void ConnectServer(string ip, uint port);

    void SendDataReliable(byte[] buffer, int length);

    /// <summary>Sends what may be lost on the way, where that is faster.</summary>
    void SendDataUnreliable(byte[] buffer, int length);

    /// <summary>Sends what is left to send, and tells the handler what has happened.</summary>
    void OnUpdate();

    /// <summary>Ends the connection. The handler hears nothing of it any more.</summary>
    void Close();

    /// <summary>Sets after how many milliseconds of silence the server counts as lost, where the connection itself watches that.</summary>
    void SetTimeout(uint min, uint max);

    /// <summary>The way there and back in milliseconds.</summary>
    uint GetNetworkDelay();

    bool HasConnected();

    /// <summary>The server could not be reached, and this connection won't try again. Nobody is told.</summary>
    bool HasFailed();
}
