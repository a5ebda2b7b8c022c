using System.Collections.Concurrent;
using KX.Const;
using KX.Core;
using KX.Utility;

namespace KX.Manager;

/// <summary>Lets a developer's console talk to the scripts, when the settings allow it.</summary>
[Exposed]
public class SocketManager : View
{
    private readonly ConcurrentQueue<(string Name, string? Text)> msgList = new();
    private ConsoleSocket? socket;

    /// <summary>Where the console listens, or 0.</summary>
    internal int Port => socket?.Port ?? 0;

    /// <summary>Answers the console, if there is one.</summary>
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

    /// <summary>The scripts get one text a frame, in the order in which they came.</summary>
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
