using System.Collections.Concurrent;
using KX.Const;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Forwards messages between the developers' console and the scripts, if the settings allow it.</summary>
[Exposed]
public class SocketManager : View
{
    private readonly ConcurrentQueue<(string Name, string? Text)> msgList = new();
    private ConsoleSocket? socket;

    /// <summary>The port on which the developers' console can connect; 0 if none is open.</summary>
    internal int Port => socket?.Port ?? 0;

    /// <summary>Sends a text to the developers' console, if one is connected.</summary>
    [Exposed] public void SendString(string text) => socket?.Send(text);

    protected override void OnAdded()
    {
        base.OnAdded();
        if (!ClientSettings.Current.ConsoleSocket) return;
        socket = ConsoleSocket.Open(
            ClientSettings.Current,
            connected: () => msgList.Enqueue(("SOCKET_CONNECT", null)),
            received: text => msgList.Enqueue(("SOCKET_DATA", text)));
        if (socket is not null) GameLog.Log($">>>>Debug Socket connected!!!<<<< : {Port}");
    }

    /// <summary>Forwards one message per frame to the scripts, in order of arrival: a new connection, or a received text.</summary>
    protected override void OnFrame()
    {
        if (msgList.TryDequeue(out var message)) facade.SendMessageCommand(message.Name, message.Text);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        socket?.Dispose();
    }
}
