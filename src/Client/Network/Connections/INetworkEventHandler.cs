namespace KX.Network;

/// <summary>Receives the events of a connection, on the thread that updates it.</summary>
public interface INetworkEventHandler
{
    void OnConnected(INetworkConnection conn);

    /// <summary>
    /// Called when the connection is lost or, over reliable UDP, when the server doesn't answer. Over TCP, also called on a thread that sends.
    /// </summary>
    /// <param name="error">A <c>SocketError</c> for TCP, and always 2 for reliable UDP.</param>
    void OnDisconnected(INetworkConnection conn, int error);

    /// <summary>Called when a frame has arrived. The handler may change the buffer, which is only valid during the call.</summary>
    void OnData(INetworkConnection conn, byte[] buffer, int length);
}
