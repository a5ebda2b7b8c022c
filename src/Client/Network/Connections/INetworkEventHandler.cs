namespace KX.Network;

/// <summary>Hears of everything that happens on a connection, on the thread that updates it.</summary>
public interface INetworkEventHandler
{
    void OnConnected(INetworkConnection conn);

    /// <summary>The server is lost. The error is that of the socket, or 2 for reliable UDP.</summary>
    void OnDisconnected(INetworkConnection conn, int error);

    /// <summary>A frame has arrived. It may be changed, and holds only during the call.</summary>
    void OnData(INetworkConnection conn, byte[] buffer, int length);
}
