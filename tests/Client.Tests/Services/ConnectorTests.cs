/*
 * Takes a local connector through one whole session: calls refused before the connection,
 * connecting, three ways of writing, a ping and the disconnection. The event handlers add to a
 * list that is compared once at the end, which checks both the content and the order.
 */
using System.Text;
using Nimbrel;

namespace Client.Tests.Services;

public sealed class ConnectorTests : IDisposable
{
    private readonly ServedGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void The_local_connector_echoes_sent_data_and_raises_its_events_in_order()
    {
        var connector = INimbrel.Instance.CreateConnector(ConnectorType.Vestord, manualUpdate: false, autoReconnect: true, autoLogin: false);
        var heard = new List<string>();
        connector.ConnectEvent += result => heard.Add($"connected {result}");
        connector.PingEvent += (number, _) => heard.Add($"ping {number}");
        connector.DisconnectEvent += _ => heard.Add("disconnected");
        connector.RecvedDataEvent += () => heard.Add(Receive(connector.Read));
        connector.RecvedUDPDataEvent += () => heard.Add($"udp {Receive(connector.ReadUDP)}");

        Assert.True(connector.Initialize(new HallondInitInfo { ServiceName = "valley" }).IsSuccess);
        Assert.Equal(ErrorCode.InvalidArgument, connector.Connect(ChannelType.Guest, [], clearBuffer: true).ErrorCode);
        // Neither this nor the connection without addresses may raise an event, since the list
        // must begin with the successful connection.
        Assert.False(connector.Write([1]));
        Assert.True(connector.Connect(ChannelType.Guest, ["tcp://one", "tcp://two"], clearBuffer: true).IsSuccess);
        GameLoop.RunFrame(0.02);
        // The length 5 cuts off the exclamation mark, so "hello" is heard.
        Assert.True(connector.Write("hello!"u8.ToArray(), 5) && connector.WriteUDP("quick"u8.ToArray()) && connector.WriteRoute("there"u8.ToArray(), -1, new ServerRouteInfo { ServerId = 7 }));
        connector.SendPing();
        // Called before the next frame, yet everything written earlier must be heard before the
        // disconnection.
        connector.Disconnect();
        GameLoop.RunFrame(0.02);
        Assert.Equal(["connected Success, 0, 0, 0", "hello", "udp quick", "there", "ping 1", "disconnected"], heard);
        Assert.False(connector.Connected || connector.Write([1]));
        INimbrel.Instance.DestroyConnector(connector);
    }

    /// <summary>
    /// Needed because of the out parameter, which the Func types can't express. Read and ReadUDP
    /// both fit it.
    /// </summary>
    private delegate bool Reading(byte[] buffer, out int length);

    private static string Receive(Reading read)
    {
        byte[] buffer = new byte[64];
        return read(buffer, out int length) ? Encoding.UTF8.GetString(buffer, 0, length) : "nothing";
    }
}
