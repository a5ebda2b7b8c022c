using System.Buffers.Binary;
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using GameServer.Evenings;
using GameServer.Fights;
using GameServer.Messages;
using Google.Protobuf;
using KX.Network;

namespace GameServer;

/// <summary>
/// The game server: accepts connections, handles logins and dispatches messages, all on the thread that calls <see cref="Update"/>.
/// </summary>
internal sealed class Server : IDisposable
{
    /// <summary>The maximum of TCP connections that one update accepts, so that existing players don't have to wait.</summary>
    private const int MaxAcceptsPerUpdate = 20;

    /// <summary>The maximum of received but unread data from one client over UDP, in bytes.</summary>
    private const int MaxUnread = 1 << 20;

    /// <summary>The maximum round-trip time for lag compensation, in seconds. Prevents a client from evading every attack by a false one.</summary>
    private const float MaxRoundTripTime = 0.5f;

    private readonly Limits limits;
    private readonly LogWriter log;
    private readonly VoiceStorage voices;
    private readonly Valley valley;
    private readonly FrameReader reader;
    private readonly TcpListener listener;
    private readonly ReliableUdp? udp;
    private readonly List<Session> sessions = [];

    /// <summary>The players who are connected, or were recently and may return.</summary>
    private readonly List<PlayerRecord> playerRecords = [];
    private long lastTimeBroadcast = Stopwatch.GetTimestamp();

    /// <summary>The common rate limit of log lines about all connections that have not logged in: twenty at once, then one a second.</summary>
    private RateLimiter unauthenticatedLogLimiter = new(perSecond: 1, seconds: 20);

    /// <summary>Opens the ports, and writes the settings for clients.</summary>
    /// <exception cref="IOException">The port can't be used.</exception>
    /// <exception cref="InvalidDataException">The file with the server's key is damaged.</exception>
    public Server(Options options, CombatConfig fights, EveningConfig evening, Limits limits)
    {
        log = new LogWriter(options.Log);
        this.limits = limits = limits.FitToSystem(log);
        listener = new TcpListener(options.Address, options.Port);
        try
        {
            listener.Start();
        }
        catch (SocketException exception)
        {
            throw new IOException($"Port {options.Port} can't be used: {exception.Message}", exception);
        }

        var key = ServerKey.LoadOrCreate(options.Data, log);
        reader = new FrameReader(key);
        voices = new VoiceStorage(options.Address, Port + 1, limits);
        valley = new Valley(options, fights, evening, limits, voices, playerRecords);
        udp = OpenUdp((IPEndPoint)listener.LocalEndpoint);
        ServerKey.WriteClientSettings(options.Data, key, (IPEndPoint)listener.LocalEndpoint, voices.Address);
        log.Write($"Listening on {listener.LocalEndpoint}, TCP{(udp is null ? "" : " and UDP")}.");
    }

    public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    /// <summary>Runs one tick of the server loop. Never blocks.</summary>
    public void Update()
    {
        AcceptConnections();
        foreach (var session in sessions) session.Update();
        UpdateUdp();
        RemoveTimedOutSessions();
        valley.Update();
        if (Stopwatch.GetElapsedTime(lastTimeBroadcast).TotalSeconds >= limits.TimeBroadcastInterval)
        {
            lastTimeBroadcast = Stopwatch.GetTimestamp();
            valley.BroadcastTime();
        }

        foreach (var session in sessions) session.Flush();
    }

    public void Dispose()
    {
        foreach (var session in sessions) Disconnect(session, Kick.Types.Reason.ServerCloses);
        for (long start = Stopwatch.GetTimestamp(); sessions.Count > 0 && Stopwatch.GetElapsedTime(start).TotalSeconds < limits.DisconnectDelay; Thread.Sleep(5)) Update();
        foreach (var session in sessions) session.Close();
        listener.Dispose();
        udp?.Dispose();
        voices.Dispose();
        log.Dispose();
    }

    // ---- Connections -----------------------------------------------------------------------------------------

    /// <summary>
    /// Writes a log line about a connection. Beyond a rate limit, lines are only counted: clients must not fill the disk. Each player has a limit;
    /// connections before the login share one.
    /// </summary>
    private void Log(Session session, string line)
    {
        ref var allowance = ref unauthenticatedLogLimiter;
        if (session.PlayerRecord is { } playerRecord) allowance = ref playerRecord.LogLimiter;
        if (allowance.TryTake(1)) log.Write($"{session}{line}");
        else log.Omit();
    }

    private ReliableUdp? OpenUdp(IPEndPoint address)
    {
        try
        {
            var udp = new ReliableUdp(limits.MaxPlayers, address);
            // One more connection than allowed gets through the handshake, and replaces another one.
            udp.SetLimits(limits.MaxPerAddress + 1, MaxUnread);
            return udp;
        }
        catch (Exception exception) when (exception is DllNotFoundException or IOException)
        {
            log.Write(exception.Message);
            return null;
        }
    }

    private void AcceptConnections()
    {
        try
        {
            for (int i = 0; i < MaxAcceptsPerUpdate && listener.Pending(); i++) AcceptConnection(listener.AcceptSocket());
        }
        catch (SocketException)
        {
            // The connection has been closed again, or the system is out of files. In the latter case, it stays in the listen backlog.
        }
    }

    private void AcceptConnection(Socket socket)
    {
        if (TryMakeRoomFor(((IPEndPoint)socket.RemoteEndPoint!).Address)) sessions.Add(new TcpSession(socket, limits, Receive));
        else socket.Dispose();
    }

    private void AcceptConnection(ReliableUdp udp, nint peer)
    {
        if (TryMakeRoomFor(udp.GetOrigin(peer).Address)) sessions.Add(new UdpSession(udp, peer, limits));
        else udp.ClosePeer(peer);
    }

    /// <summary>
    /// Makes room for a new connection if its address or the server is at its limit. Closes the oldest connection without a login, from that
    /// address or from any. Returns false if there is none.
    /// </summary>
    private bool TryMakeRoomFor(IPAddress address) =>
        TryMakeRoom(limits.MaxPerAddress, [.. sessions.Where(session => session.Address.Equals(address))]) && TryMakeRoom(limits.MaxConnections, [.. sessions]);

    private bool TryMakeRoom(int most, Session[] there) => there.Length < most || there.Any(TryEvict);

    /// <summary>Removes a session if it has no login, and returns whether it did. A login that already arrived over TCP is handled first.</summary>
    private bool TryEvict(Session session)
    {
        if (session.PlayerRecord is null) session.Update();
        if (session.PlayerRecord is not null) return false;
        RemoveSession(session);
        return true;
    }

    private void UpdateUdp()
    {
        if (udp is null) return;
        for (int i = 0; i < limits.MaxPacketsPerUpdate; i++)
        {
            var what = udp.Tick(out nint peer, out var packet);
            if (what == Enet.EventKind.None) return;
            var session = sessions.OfType<UdpSession>().FirstOrDefault(session => session.Peer == peer && !session.IsClosed);
            if (what == Enet.EventKind.Connected) AcceptConnection(udp, peer);
            else if (session is null) continue;
            else if (what == Enet.EventKind.Disconnected) session.IsClosed = true;
            else if (packet.Length <= limits.MaxMessageLength) Receive(session, packet.ToArray(), packet.Length);
            else Disconnect(session, Kick.Types.Reason.NotUnderstood);
        }
    }

    private void RemoveTimedOutSessions()
    {
        foreach (var session in sessions.ToArray())
        {
            if (SecondsSince(session.LastReceivedAt) > limits.IdleTimeout || (session.IsUnauthenticated && SecondsSince(session.ConnectedAt) > limits.LoginTimeout)) Disconnect(session, Kick.Types.Reason.Silence);
            if (session.IsClosed || (session.KickedAt is { } dismissed && SecondsSince(dismissed) > limits.DisconnectDelay)) RemoveSession(session);
        }

        playerRecords.RemoveAll(playerRecord => playerRecord.SecondsOffline > limits.ReconnectSeconds);

        static double SecondsSince(long time) => Stopwatch.GetElapsedTime(time).TotalSeconds;
    }

    private void RemoveSession(Session session)
    {
        sessions.Remove(session);
        if (session.Entity is not null) valley.Leave(session);
        session.PlayerRecord?.Disconnect();
        session.Close();
        Log(session, " is removed.");
    }

    /// <summary>Sends a client the reason for its disconnection and ignores its further messages. The connection is closed a moment later.</summary>
    private void Disconnect(Session session, Kick.Types.Reason reason)
    {
        if (session.KickedAt is not null) return;
        session.KickedAt = Stopwatch.GetTimestamp();
        session.Send(new Kick { Reason = reason });
        Log(session, $" is disconnected: {reason}.");
    }

    // ---- Messages --------------------------------------------------------------------------------------------

    private void Receive(Session session, byte[] frame, int length)
    {
        if (session.KickedAt is not null) return;
        session.LastReceivedAt = Stopwatch.GetTimestamp();
        if (!session.MessageLimiter.TryTake(1))
        {
            Disconnect(session, Kick.Types.Reason.TooManyMessages);
            return;
        }

        if (session.Key is null && length > limits.MaxFirstMessageLength)
        {
            Disconnect(session, Kick.Types.Reason.NotUnderstood);
            return;
        }

        string? problem = reader.Read(frame, length, session.Key, out var message);
        try
        {
            if (problem is null) HandleMessage(session, (MessageId)BinaryPrimitives.ReadInt32BigEndian(message), message[Frame.NEWPKG_HEADER_ID..]);
        }
        catch (InvalidProtocolBufferException exception)
        {
            problem = exception.Message;
        }

        if (problem is null) return;
        Log(session, $": {problem}");
        Disconnect(session, Kick.Types.Reason.NotUnderstood);
    }

    private void HandleMessage(Session session, MessageId id, ReadOnlySpan<byte> body)
    {
        // A client sends heartbeats also before it has received the answer to its login.
        if (id != MessageId.Ping) session.PlayerRecord?.ConfirmLogin();
        switch (id)
        {
            case MessageId.SessionKey when Incoming.Parse<SessionKey>(body).Key is var key && AES.IsValidKey(key):
                session.UseKey(key);
                break;
            case var _ when session.Key is null:
                Disconnect(session, Kick.Types.Reason.NotUnderstood);
                break;
            case MessageId.Login when session.PlayerRecord is null:
                session.Send(new LoginResult { Result = LogIn(session, Incoming.Parse<Login>(body)) });
                break;
            case MessageId.EnterWorld when session.PlayerRecord is not null && session.Entity is not { InstanceId: 0 }:
                valley.Enter(session, Incoming.Parse<EnterWorld>(body));
                Log(session, " enters the world.");
                break;
            case MessageId.LeaveWorld when session.PlayerRecord is not null:
                valley.MoveToPrivateInstance(session);
                Log(session, " leaves the world.");
                break;
            case MessageId.EnterVaults when session.PlayerRecord is not null:
                valley.EnterVaults(session, Incoming.Parse<EnterVaults>(body));
                break;
            case MessageId.Ping:
                var ping = Incoming.Parse<Ping>(body);
                session.RoundTripTime = ping.RoundTripTime > 0 ? MathF.Min(ping.RoundTripTime, MaxRoundTripTime) : 0;
                session.Send(ping);
                break;
            default:
                if (session.Entity is { } entity) valley.Receive(entity, id, body);
                break;
        }
    }

    private LoginResult.Types.Result LogIn(Session session, Login login)
    {
        string name = login.Name;
        if (name.Length > limits.MaxNameLength || !PlayerNames.IsAllowed(name)) return LoginResult.Types.Result.NameIsNotAllowed;
        var playerRecord = playerRecords.Find(playerRecord => playerRecord.MatchesReconnectKey(login.LastKey));
        if (playerRecords.Exists(other => other != playerRecord && other.Session is not null && PlayerNames.AreConfusable(other.Name, name))) return LoginResult.Types.Result.NameIsTaken;
        if (playerRecord?.Session is { } last) DropStaleSession(last);
        else if (playerRecords.Count(static other => other.Session is not null) >= limits.MaxPlayers) return LoginResult.Types.Result.ServerIsFull;
        if (playerRecord is null)
        {
            // Each new player starts with some items: a limit for each address, so that nobody collects them.
            if (playerRecords.Count(other => other.Address.Equals(session.Address)) >= limits.MaxPerAddress) return LoginResult.Types.Result.ServerIsFull;
            playerRecords.Add(playerRecord = new PlayerRecord(session.Address, limits));
        }

        playerRecord.Connect(session, name, login.LastKey);
        session.PlayerRecord = playerRecord;
        return LoginResult.Types.Result.Ok;
    }

    /// <summary>Ends a session whose player has reconnected before the loss of the old connection was noticed.</summary>
    private void DropStaleSession(Session session)
    {
        if (session.Entity is not null) valley.Leave(session);
        session.PlayerRecord = null;
        Disconnect(session, Kick.Types.Reason.Silence);
    }
}
