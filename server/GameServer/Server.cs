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

/// <summary>The game server: accepts connections, handles logins and dispatches messages. Everything runs on one thread.</summary>
internal sealed class Server : IDisposable
{
    /// <summary>The maximum of accepted TCP connections in one update, so that existing players don't have to wait.</summary>
    private const int NewcomersAtOnce = 20;

    /// <summary>The maximum of unread data from one client over UDP, in bytes.</summary>
    private const int MostUnread = 1 << 20;

    private readonly Limits limits;
    private readonly LogWriter log;
    private readonly VoiceShelf voices;
    private readonly Valley valley;
    private readonly FrameReader reader;
    private readonly TcpListener listener;
    private readonly ReliableUdp? udp;
    private readonly List<Session> sessions = [];

    /// <summary>The players who are connected, or were recently and may return.</summary>
    private readonly List<Guest> guests = [];
    private long timeTold = Stopwatch.GetTimestamp();

    /// <summary>The rate limit of log lines about connections that have not logged in, all together: twenty at once, then one a second.</summary>
    private Allowance strangerLogLines = new(perSecond: 1, seconds: 20);

    /// <exception cref="SocketException">The port is taken.</exception>
    public Server(Options options, FightNumbers fights, EveningNumbers evening, Limits limits)
    {
        log = new LogWriter(options.Log);
        this.limits = limits = limits.FitToSystem(log);
        listener = new TcpListener(options.Address, options.Port);
        listener.Start();
        var key = ServerKey.LoadOrCreate(options.Data, log);
        reader = new FrameReader(key);
        voices = new VoiceShelf(options.Address, Port + 1, limits);
        valley = new Valley(options, fights, evening, limits, voices);
        udp = OpenUdp((IPEndPoint)listener.LocalEndpoint);
        ServerKey.TellClients(options.Data, key, (IPEndPoint)listener.LocalEndpoint, voices.Address);
        log.Write($"Listening on {listener.LocalEndpoint}, TCP{(udp is null ? "" : " and UDP")}.");
    }

    public int Port => ((IPEndPoint)listener.LocalEndpoint).Port;

    /// <summary>Runs one iteration of the server loop. Never blocks.</summary>
    public void Update()
    {
        WelcomeNewcomers();
        foreach (var session in sessions) session.Update();
        UpdateUdp();
        ForgetTheGone();
        valley.Update();
        if (Stopwatch.GetElapsedTime(timeTold).TotalSeconds >= limits.TellsTime)
        {
            timeTold = Stopwatch.GetTimestamp();
            valley.TellTime();
        }

        foreach (var session in sessions) session.Flush();
    }

    public void Dispose()
    {
        foreach (var session in sessions) Dismiss(session, Kick.Types.Reason.ServerCloses);
        for (long start = Stopwatch.GetTimestamp(); sessions.Count > 0 && Stopwatch.GetElapsedTime(start).TotalSeconds < limits.Farewell; Thread.Sleep(5)) Update();
        foreach (var session in sessions) session.Close();
        listener.Dispose();
        udp?.Dispose();
        voices.Dispose();
        log.Dispose();
    }

    // ---- Connections -----------------------------------------------------------------------------------------

    /// <summary>Logs what a connection does, unless it does that too often: clients must not fill the disk.</summary>
    private void Log(Session session, string line)
    {
        ref var allowance = ref strangerLogLines;
        if (session.Guest is { } guest) allowance = ref guest.LogLines;
        if (allowance.TryTake(1)) log.Write($"{session}{line}");
        else log.Omit();
    }

    private ReliableUdp? OpenUdp(IPEndPoint address)
    {
        try
        {
            var udp = new ReliableUdp(limits.MostPlayers, address);
            // One more connection than allowed gets through the handshake, and replaces another one.
            udp.SetLimits(limits.MostFromAddress + 1, MostUnread);
            return udp;
        }
        catch (Exception exception) when (exception is DllNotFoundException or IOException)
        {
            log.Write(exception.Message);
            return null;
        }
    }

    private void WelcomeNewcomers()
    {
        try
        {
            for (int i = 0; i < NewcomersAtOnce && listener.Pending(); i++) Welcome(listener.AcceptSocket());
        }
        catch (SocketException)
        {
            // The connection has been closed again, or the system is out of files. In the latter case, it stays in the listen backlog.
        }
    }

    private void Welcome(Socket socket)
    {
        if (HasRoomFor(((IPEndPoint)socket.RemoteEndPoint!).Address)) sessions.Add(new TcpSession(socket, limits, Receive));
        else socket.Dispose();
    }

    private void Welcome(ReliableUdp udp, nint peer)
    {
        if (HasRoomFor(udp.GetOrigin(peer).Address)) sessions.Add(new UdpSession(udp, peer, limits));
        else udp.ClosePeer(peer);
    }

    /// <summary>
    /// Makes room for a new connection, within the limits for its address and for the whole server. If one is reached, the oldest
    /// connection without a login is closed.
    /// </summary>
    private bool HasRoomFor(IPAddress address) =>
        HasRoom(limits.MostFromAddress, [.. sessions.Where(session => session.Address.Equals(address))]) && HasRoom(limits.MostConnections, [.. sessions]);

    private bool HasRoom(int most, Session[] there) => there.Length < most || there.Any(TryForget);

    /// <summary>Removes a session without a login. A login that has already been received is handled first.</summary>
    private bool TryForget(Session session)
    {
        if (session.Guest is null) session.Update();
        if (session.Guest is not null) return false;
        Forget(session);
        return true;
    }

    private void UpdateUdp()
    {
        if (udp is null) return;
        for (int i = 0; i < limits.PacketsAtOnce; i++)
        {
            var what = udp.Tick(out nint peer, out var packet);
            if (what == Enet.EventKind.None) return;
            var session = sessions.OfType<UdpSession>().FirstOrDefault(session => session.Peer == peer && !session.IsOver);
            if (what == Enet.EventKind.Connected) Welcome(udp, peer);
            else if (session is null) continue;
            else if (what == Enet.EventKind.Disconnected) session.IsOver = true;
            else if (packet.Length <= limits.LongestMessage) Receive(session, packet.ToArray(), packet.Length);
            else Dismiss(session, Kick.Types.Reason.NotUnderstood);
        }
    }

    private void ForgetTheGone()
    {
        foreach (var session in sessions.ToArray())
        {
            if (SecondsSince(session.LastHeard) > limits.Silence || (session.IsStranger && SecondsSince(session.Since) > limits.Greeting)) Dismiss(session, Kick.Types.Reason.Silence);
            if (session.IsOver || (session.DismissedAt is { } dismissed && SecondsSince(dismissed) > limits.Farewell)) Forget(session);
        }

        guests.RemoveAll(guest => guest.Absence > limits.Memory);

        static double SecondsSince(long time) => Stopwatch.GetElapsedTime(time).TotalSeconds;
    }

    private void Forget(Session session)
    {
        sessions.Remove(session);
        if (session.Being is not null) valley.Leave(session);
        session.Guest?.Leave();
        session.Close();
        Log(session, " is gone.");
    }

    /// <summary>Disconnects a player with a reason. Messages that still arrive are ignored.</summary>
    private void Dismiss(Session session, Kick.Types.Reason reason)
    {
        if (session.DismissedAt is not null) return;
        session.DismissedAt = Stopwatch.GetTimestamp();
        session.Send(new Kick { Reason = reason });
        Log(session, $" has to go: {reason}.");
    }

    // ---- Messages --------------------------------------------------------------------------------------------

    private void Receive(Session session, byte[] frame, int length)
    {
        if (session.DismissedAt is not null) return;
        session.LastHeard = Stopwatch.GetTimestamp();
        if (!session.Messages.TryTake(1))
        {
            Dismiss(session, Kick.Types.Reason.TooManyMessages);
            return;
        }

        if (session.Key is null && length > limits.LongestGreeting)
        {
            Dismiss(session, Kick.Types.Reason.NotUnderstood);
            return;
        }

        string? problem = reader.Read(frame, length, session.Key, out var message);
        try
        {
            if (problem is null) Answer(session, (MessageId)BinaryPrimitives.ReadInt32BigEndian(message), message[Frame.NEWPKG_HEADER_ID..]);
        }
        catch (InvalidProtocolBufferException exception)
        {
            problem = exception.Message;
        }

        if (problem is null) return;
        Log(session, $": {problem}");
        Dismiss(session, Kick.Types.Reason.NotUnderstood);
    }

    private void Answer(Session session, MessageId id, ReadOnlySpan<byte> body)
    {
        switch (id)
        {
            case MessageId.SessionKey when Incoming.Parse<SessionKey>(body).Key is var key && AES.IsKey(key):
                session.UseKey(key);
                break;
            case var _ when session.Key is null:
                Dismiss(session, Kick.Types.Reason.NotUnderstood);
                break;
            case MessageId.Login when session.Guest is null:
                session.Send(new LoginResult { Result = LogIn(session, Incoming.Parse<Login>(body)) });
                break;
            case MessageId.EnterWorld when session.Guest is not null && session.Being is not { Realm: 0 }:
                valley.Enter(session, Incoming.Parse<EnterWorld>(body));
                Log(session, " enters the world.");
                break;
            case MessageId.LeaveWorld when session.Guest is not null:
                valley.StepAway(session);
                Log(session, " leaves the world.");
                break;
            case MessageId.EnterVaults when session.Guest is not null:
                valley.EnterVaults(session, Incoming.Parse<EnterVaults>(body));
                break;
            case MessageId.Ping:
                session.Send(Incoming.Parse<Ping>(body));
                break;
            default:
                if (session.Being is { } being) valley.Receive(being, id, body);
                break;
        }
    }

    private LoginResult.Types.Result LogIn(Session session, Login login)
    {
        string name = login.Name;
        if (name.Length > limits.LongestName || !Names.IsAllowed(name)) return LoginResult.Types.Result.NameIsNotAllowed;
        var guest = guests.Find(guest => guest.IsKey(login.LastKey));
        if (guests.Exists(other => other != guest && other.Session is not null && Names.LookAlike(other.Name, name))) return LoginResult.Types.Result.NameIsTaken;
        if (guest?.Session is { } last) Abandon(last);
        else if (guests.Count(static other => other.Session is not null) >= limits.MostPlayers) return LoginResult.Types.Result.ServerIsFull;
        if (guest is null)
        {
            // Each new player starts with some items: a limit for each address, so that nobody collects them.
            if (guests.Count(other => other.Address.Equals(session.Address)) >= limits.MostFromAddress) return LoginResult.Types.Result.ServerIsFull;
            guests.Add(guest = new Guest(session.Address, limits));
        }

        guest.Come(session, name);
        session.Guest = guest;
        return LoginResult.Types.Result.Ok;
    }

    /// <summary>Ends a session whose player has reconnected before the loss of the old connection was noticed.</summary>
    private void Abandon(Session session)
    {
        if (session.Being is not null) valley.Leave(session);
        session.Guest = null;
        Dismiss(session, Kick.Types.Reason.Silence);
    }
}
