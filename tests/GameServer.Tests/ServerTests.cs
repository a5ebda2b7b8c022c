/*
 * Tests a complete server through real connections, from logins and chat to limits and reconnects.
 * Each test gets a new server with its own data folder, and most talk to it through test clients,
 * whose ids and keys serve to check the answers. Tests that need other limits call Restart before
 * they connect anyone. Messages are read in the order of their arrival, so a test often shows that
 * something was dropped by sending a valid message after it and reading that one next.
 */
using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using GameServer.Evenings;
using GameServer.Fights;
using GameServer.Messages;
using Google.Protobuf;
using KX.Network;
using Nimbrel.Local;

namespace GameServer.Tests;

public sealed class ServerTests : IDisposable
{
    /// <summary>A configuration without creatures.</summary>
    private static readonly CombatConfig config = CombatConfig.Load() with { Creatures = [], Swarms = [] };

    /// <summary>An unknown protobuf field: number 15, with three bytes.</summary>
    private static readonly byte[] unknownField = [0x7A, 3, 1, 2, 3];

    private readonly string folder = Directory.CreateTempSubdirectory("velmora-server-").FullName;
    /// <summary>
    /// Replaced by Restart, so that Dispose has to close whichever server is the current one.
    /// </summary>
    private Server server;

    public ServerTests() => server = new Server(new Options { Port = 0, Data = folder }, config, EveningConfig.Load(), Limits.Load());

    /// <summary>
    /// The server goes first, since it works with the files in the folder.
    /// </summary>
    public void Dispose()
    {
        server.Dispose();
        TemporaryFolder.Delete(folder);
    }

    [Fact]
    public async Task Voice_recordings_can_be_uploaded_and_sent_in_the_chat_while_other_uploads_hang()
    {
        // The server writes the address of its voice service to the settings for clients, so the
        // test finds it there after the constructor has run.
        var shelf = new Uri(JsonDocument.Parse(File.ReadAllText(Path.Combine(folder, "client_settings.json"))).RootElement.GetProperty("VoiceServer").GetString()!);
        using var http = new HttpClient { BaseAddress = shelf, Timeout = TimeSpan.FromSeconds(10) };

        // Unfinished uploads must neither delay other players nor use up the rate limit of their address. The oldest of these connections are closed.
        byte[] unfinished = Encoding.ASCII.GetBytes($"POST / HTTP/1.1\r\nHost: {shelf.Authority}\r\nContent-Length: 9999\r\n\r\n{new string('-', 9998)}");
        // Each request announces 9999 bytes but delivers 9998, so the service keeps waiting for
        // the last one.
        var silent = new TcpClient[30];
        for (int i = 0; i < silent.Length; i++)
        {
            silent[i] = new TcpClient(shelf.Host, shelf.Port);
            silent[i].Client.Send(unfinished);
        }

        using var ada = new TestClient(server);
        ada.Enter("Ada");
        // Two seconds of silence, which is where the length of 2 in the chat line below comes
        // from.
        byte[] speech = VoiceFile.Pack(new short[VoiceFile.Rate * 2]);
        string id = await (await http.PostAsync("", new ByteArrayContent(speech), TestContext.Current.CancellationToken)).Content.ReadAsStringAsync(TestContext.Current.CancellationToken);
        ada.Send(new Chat { Voice = "invented", Text = "Hear, hear" });
        // An unknown recording is removed from the line, which is still delivered. The pattern
        // with var always matches; it only gives the message a name, so that both values come from
        // a single read.
        Assert.Equal(("", 0), (ada.Read<Chat>() is var line ? line.Voice : "", line.Seconds));
        ada.Send(new Chat { Voice = id });
        Assert.Equal((id, 2), (ada.Read<Chat>() is var said ? said.Voice : "", said.Seconds));
        // The id that the upload returned is also the path of the download, which must yield the
        // same bytes. Three bytes that are no recording are refused.
        Assert.Equal(speech, await http.GetByteArrayAsync(id, TestContext.Current.CancellationToken));
        Assert.Equal(HttpStatusCode.NotFound, (await http.PostAsync("", new ByteArrayContent([1, 2, 3]), TestContext.Current.CancellationToken)).StatusCode);
        // The first connection may take up to ten seconds to be closed, while the last one must
        // still be open at this moment.
        Assert.Equal((true, false), (IsHungUpOn(silent[0], seconds: 10), IsHungUpOn(silent[^1], seconds: 0)));
        foreach (var client in silent) client.Dispose();

        // Polling for reading succeeds when the other side has closed the connection, but also
        // when data has arrived.
        static bool IsHungUpOn(TcpClient client, int seconds) => client.Client.Poll(TimeSpan.FromSeconds(seconds), SelectMode.SelectRead);
    }

    [Fact]
    public void Movement_actions_and_chat_are_broadcast_to_nearby_players()
    {
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        var place = ada.Enter("Ada").Self.Place;
        // Ada is already there, so Bob finds her in his list of characters nearby, whereas she is
        // told of him by a message of her own.
        Assert.Equal("Ada", Assert.Single(bob.Enter("山下 Bob").Near).Name);
        Assert.Equal("山下 Bob", ada.Read<Appear>().Character.Name);

        place.X += 3;
        ada.Send(new Move { Place = place, Speed = 5, Gait = Gait.Riding });
        ada.Send(new Turn { Yaw = 90 });
        ada.Send(new Stop { Place = place });
        // This action must not reach Bob: the next one that he reads is the wave.
        ada.Send(new Act { Action = "a name that is too long" });
        // Appending the bytes gives the message a field that the schema doesn't have. Protobuf's
        // equality includes unknown fields, so the comparison with a plain Act below succeeds only
        // if the server has removed it.
        ada.Send(Act.Parser.ParseFrom([.. new Act { Action = "wave", Target = bob.Id }.ToByteArray(), .. unknownField]));
        Assert.Equal(new Move { Character = ada.Id, Place = place, Speed = 5, Gait = Gait.Riding }, bob.Read<Move>());
        Assert.Equal(new Turn { Character = ada.Id, Yaw = 90 }, bob.Read<Turn>());
        Assert.Equal(new Stop { Character = ada.Id, Place = place }, bob.Read<Stop>());
        Assert.Equal(new Act { Character = ada.Id, Action = "wave", Target = bob.Id }, bob.Read<Act>());

        bob.Send(new Chat { Text = "nobody hears this \u202E" });
        // Bob claims to be Ada here, but the server must put in his own id and name. The line
        // before, with a character that reverses the text direction, must not arrive at all.
        bob.Send(new Chat { Character = ada.Id, Name = "Ada", Text = "hello" });
        var said = new Chat { Character = bob.Id, Name = "山下 Bob", Text = "hello" };
        Assert.Equal((said, said), (bob.Read<Chat>(), ada.Read<Chat>()));
        bob.Dispose();
        Assert.Equal(bob.Id, ada.Read<Leave>().Character);
    }

    [Fact]
    public void Distant_players_are_invisible_but_receive_the_global_chat()
    {
        // The high speed limit permits the long steps of this test. With a sight range of 80, Ada
        // is still seen about 84 away but not at 96. On the way back, 84 isn't near enough to
        // appear again, but 72 is.
        Restart(Limits.Load() with { MaxSpeed = 1000, SightRange = 80 });
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        var place = ada.Enter("Ada").Self.Place;
        bob.Enter("Bob");
        ada.Read<Appear>();

        // An entity that is visible stays so slightly beyond the radius.
        Walk(84);
        bob.Read<Move>();
        Walk(12);
        Assert.Equal((ada.Id, bob.Id), (bob.Read<Leave>().Character, ada.Read<Leave>().Character));
        Walk(-12);
        ada.Send(new Chat { Text = "nobody hears this" });
        ada.Send(new Chat { Text = "can you hear me?", Channel = Chat.Types.Channel.World });
        // This being Bob's next message proves two things: that Ada hasn't reappeared at about 84,
        // and that her line on the default channel didn't reach him.
        Assert.Equal("can you hear me?", bob.Read<Chat>().Text);
        Walk(-12);
        Assert.Equal(ada.Id, bob.Read<Appear>().Character.Id);

        void Walk(float distance)
        {
            place.X += distance;
            ada.Send(new Move { Place = place });
        }
    }

    [Fact]
    public void Impossible_movement_is_rejected_even_after_a_reconnect()
    {
        using var ada = new TestClient(server);
        var start = ada.Enter("Ada").Self.Place;
        // A place that is too far away, coordinates or angles that aren't finite numbers, and a
        // missing place are all answered with a Stop that sets the player back to the start.
        foreach (var place in new[] { new Place { X = 1000 }, new Place { X = start.X, Y = float.NaN, Z = start.Z }, new Place { X = start.X, Y = start.Y, Z = start.Z, Yaw = float.PositiveInfinity }, null })
        {
            ada.Send(new Move { Place = place });
            Assert.Equal(new Stop { Character = ada.Id, Place = start }, ada.Read<Stop>());
        }

        // A single step of 40 is accepted, but the equally long way back right after it is too
        // much. The only Stop therefore names the place 40 further on, not the start.
        ada.Send(new Move { Place = new Place { X = start.X + 40, Y = start.Y, Z = start.Z } });
        ada.Send(new Move { Place = start });
        Assert.Equal(start.X + 40, ada.Read<Stop>().Place.X);

        // Reconnecting doesn't reset the limit. The answer to the first attempt doesn't arrive, so that the second one uses the same key.
        using (var lost = new TestClient(server)) lost.Send(new Login { Name = "Ada", LastKey = ada.Key });
        using var again = new TestClient(server);
        again.Send(new Login { Name = "Ada", LastKey = ada.Key });
        // This entrance leads back to where she was, and the step that was refused before must be
        // refused again. Await passes over the messages that come before the Stop.
        again.Send(new EnterWorld { Entrance = EnterWorld.Types.Entrance.Back });
        again.Send(new Move { Place = start });
        Assert.Equal(start.X + 40, again.Await<Stop>().Place.X);
    }

    [Fact]
    public void A_player_who_has_left_the_world_is_invisible_until_entering_it_again()
    {
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        ada.Enter("Ada");
        bob.Enter("Bob");
        ada.Read<Appear>();
        bob.Send(new LeaveWorld());
        Assert.Equal(bob.Id, ada.Read<Leave>().Character);
        // Bob must not notice this movement. The next message that he reads is his own line on the
        // world channel, which also works outside the world.
        ada.Send(new Move { Place = new Place { X = 149, Y = 2.2f, Z = 120 } });
        bob.Send(new Chat { Text = "it is dark", Channel = Chat.Types.Channel.World });
        Assert.Equal(("it is dark", "it is dark"), (ada.Read<Chat>().Text, bob.Read<Chat>().Text));

        bob.Send(new EnterWorld());
        Assert.Equal("Ada", Assert.Single(bob.Read<WorldEntered>().Near).Name);
        Assert.Equal("Bob", ada.Read<Appear>().Character.Name);

        // A player who reconnects outside the world isn't seen there either.
        using var eve = new TestClient(server);
        eve.Send(new Login { Name = "Eve" });
        eve.Read<LoginResult>();
        // Eve has logged in but never entered. Ada's next message must therefore be the chat line
        // and not an Appear.
        eve.Send(new LeaveWorld());
        eve.ReadNothing();
        ada.Send(new Chat { Text = "where is Eve?", Channel = Chat.Types.Channel.World });
        Assert.Equal(("where is Eve?", "where is Eve?"), (ada.Read<Chat>().Text, eve.Read<Chat>().Text));
    }

    [Fact]
    public void Players_spawn_side_by_side_at_the_entrance_that_they_choose()
    {
        using var ada = new TestClient(server);
        using var eve = new TestClient(server);
        ada.Enter("Ada");
        eve.Send(new Login { Name = "Eve" });
        eve.Read<LoginResult>();
        eve.Send(new EnterWorld { Entrance = EnterWorld.Types.Entrance.Watchtower });
        var place = eve.Read<WorldEntered>().Self.Place;
        // The watchtower is recognized by its Z coordinate.
        Assert.InRange(place.Z, 200, 210);

        ada.Send(new LeaveWorld());
        ada.Send(new EnterWorld { Entrance = EnterWorld.Types.Entrance.Watchtower });
        // Ada gets a place near Eve's, but at least 1 away, so that they don't stand inside each
        // other.
        Assert.InRange(ada.Await<WorldEntered>().Self.Place.DistanceTo(place), 1, 3);
    }

    [Theory]
    [InlineData("ada", LoginResult.Types.Result.NameIsTaken)]
    [InlineData("", LoginResult.Types.Result.NameIsNotAllowed)]
    [InlineData("Seventeen letters", LoginResult.Types.Result.NameIsNotAllowed)]
    [InlineData(" Bob", LoginResult.Types.Result.NameIsNotAllowed)]
    [InlineData("<size=90>Bob", LoginResult.Types.Result.NameIsNotAllowed)]
    [InlineData("Bob\n", LoginResult.Types.Result.NameIsNotAllowed)]
    [InlineData("Аda", LoginResult.Types.Result.NameIsNotAllowed)] // Its first letter is Cyrillic.
    [InlineData("Ada\u0301", LoginResult.Types.Result.NameIsNotAllowed)]
    [InlineData("\u3164", LoginResult.Types.Result.NameIsNotAllowed)]
    [InlineData("O'Neill-Smith 2", LoginResult.Types.Result.ServerIsFull)]
    public void Logins_with_a_taken_or_invalid_name_or_on_a_full_server_are_rejected(string name, LoginResult.Types.Result result)
    {
        // Ada takes up the only place. The invalid and taken names are still rejected for their
        // own reasons, so these checks come before the one for free places, which only the last,
        // valid name reaches.
        Restart(Limits.Load() with { MaxPlayers = 1 });
        using var ada = new TestClient(server);
        ada.Enter("Ada");
        using var bob = new TestClient(server);
        bob.Send(new Login { Name = name });
        Assert.Equal(result, bob.Read<LoginResult>().Result);
    }

    [Fact]
    public void Clients_that_flood_the_server_or_stay_silent_are_disconnected()
    {
        Restart(Limits.Load() with { IdleTimeout = 0.3, MessagesPerSecond = 1 });
        using var silent = new TestClient(server);
        Assert.Equal(Kick.Types.Reason.Silence, silent.Read<Kick>().Reason);
        Assert.True(silent.IsHungUpOn());

        using var loud = new TestClient(server);
        // At one message per second, two pings in a row are still answered and the third leads to
        // the kick.
        for (int i = 0; i < 3; i++) loud.Send(new Ping());
        for (int i = 0; i < 2; i++) loud.Read<Ping>();
        Assert.Equal(Kick.Types.Reason.TooManyMessages, loud.Read<Kick>().Reason);

        using var wordy = new TestClient(server);
        // The 8000 bytes become 10,668 characters of Base64, so this one message is enough for a
        // disconnection, without any flood.
        wordy.Send(new Act { Action = Convert.ToBase64String(System.Security.Cryptography.RandomNumberGenerator.GetBytes(8000)) });
        Assert.True(wordy.IsHungUpOn());
    }

    [Fact]
    public void A_reconnect_before_the_connection_loss_is_noticed_requires_the_previous_session_key()
    {
        using var ada = new TestClient(server);
        ada.Enter("Ada");
        using var bob = new TestClient(server);
        bob.Enter("Bob");
        ada.Read<Appear>();
        using var mallory = new TestClient(server);
        // Bob's key is genuine but belongs to another player, so it doesn't help to take over
        // Ada's name.
        mallory.Send(new Login { Name = "Ada", LastKey = bob.Key });
        Assert.Equal(LoginResult.Types.Result.NameIsTaken, mallory.Read<LoginResult>().Result);

        using var again = new TestClient(server);
        // With the right key, the new connection replaces the old one. Only Bob is nearby, so
        // Ada's former character is gone, and Bob sees it leave before the new one, with another
        // id, appears.
        Assert.Equal("Bob", Assert.Single(again.Enter("Ada", ada.Key).Near).Name);
        Assert.Equal((ada.Id, again.Id), (bob.Read<Leave>().Character, bob.Read<Appear>().Character.Id));
        Assert.True(ada.IsHungUpOn());
    }

    [Fact]
    public void A_login_whose_answer_got_lost_can_be_repeated_even_if_the_server_does_not_know_the_previous_session_key()
    {
        // As after a restart, the server doesn't know this key.
        const string lastKey = "the previous key";
        using var lost = new TestClient(server);
        lost.Send(new Login { Name = "Ada", LastKey = lastKey });
        // Even an answered ping after the login doesn't use up the previous key: the repeated
        // login below still succeeds with it.
        lost.Send(new Ping());
        Assert.Equal(LoginResult.Types.Result.Ok, lost.Read<LoginResult>().Result);
        lost.Read<Ping>();
        using var again = new TestClient(server);
        again.Enter("Ada", lastKey);

        // After that, the key is invalid: a copy of her data folder would send it, too.
        using var copy = new TestClient(server);
        // If the old key were still accepted, this login could displace Ada. She must be found
        // nearby instead.
        Assert.Equal("Ada", Assert.Single(copy.Enter("Bob", lastKey).Near).Name);
    }

    [Fact]
    public void Chat_lines_are_rate_limited_and_items_cannot_be_dropped_where_too_many_lie()
    {
        Restart(Limits.Load() with { MaxVisibleItems = 1 });
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        ada.Enter("Ada");
        bob.Enter("Bob");
        for (int i = 0; i < 9; i++) ada.Send(new Chat { Text = $"{i}" });
        // Only one item may lie in sight, so the second attempt must fail. It must not change the
        // bag either: exactly one Bag message arrives, and it shows a count of 2.
        for (int i = 0; i < 2; i++) ada.Send(new LayDown { Thing = new Thing { Item = ada.Bag.Things[0].Item, Count = 1 } });
        // The answer to a ping marks the end of what the earlier messages have caused, so
        // ReadUntil returns all of it. Bob does the same below, and of nine chat lines he has
        // received the first five.
        ada.Send(new Ping());
        Assert.Equal(2u, ada.ReadUntil<Ping>().OfType<Bag>().Single().Things.Single().Count);
        bob.Send(new Ping());
        Assert.Equal(["0", "1", "2", "3", "4"], bob.ReadUntil<Ping>().OfType<Chat>().Select(static line => line.Text));
    }

    [Fact]
    public void At_the_total_connection_limit_only_connections_without_a_login_are_replaced()
    {
        Restart(Limits.Load() with { MaxConnections = 2 });
        // This client has another address than the rest, so it is the total limit that counts
        // here. It is the only one without a login when Bob connects, and has to make room for
        // him.
        using var idle = new TestClient(server, "127.0.0.2");
        idle.ReadNothing();
        using var ada = new TestClient(server);
        ada.Enter("Ada");
        using var bob = new TestClient(server);
        bob.Enter("Bob");
        Assert.True(idle.IsHungUpOn());
        // Both remaining connections have logged in, so now the newcomer is turned away, and Ada
        // notices nothing of it.
        using var late = new TestClient(server);
        Assert.True(late.IsHungUpOn());
        ada.Await<Appear>();
        ada.ReadNothing();
    }

    [Fact]
    public void At_the_connection_limit_of_an_address_only_its_connections_without_a_login_are_replaced()
    {
        Restart(Limits.Load() with { MaxPerAddress = 2 });
        using var idle = new TestClient(server);
        using var ada = new TestClient(server);
        ada.Enter("Соня");
        using var bob = new TestClient(server);
        // The refused name doesn't cost Bob his connection: he logs in on the same one afterwards.
        bob.Send(new Login { Name = "Coня" });
        Assert.True(idle.IsHungUpOn());
        Assert.Equal(LoginResult.Types.Result.NameIsNotAllowed, bob.Read<LoginResult>().Result);
        bob.Enter("Bob");
        using var late = new TestClient(server);
        Assert.True(late.IsHungUpOn());
    }

    [Fact]
    public void Players_who_have_just_left_count_towards_the_player_limit_of_their_address()
    {
        Restart(Limits.Load() with { MaxPerAddress = 2 });
        using var ada = new TestClient(server);
        ada.Enter("Ada");
        using var bob = new TestClient(server);
        bob.Enter("Bob");
        bob.Dispose();
        ada.Await<Leave>();
        using var eve = new TestClient(server);
        eve.Send(new Login { Name = "Eve" });
        // Bob's place remains taken for a while after he has left, so that together with Ada the
        // address has reached its limit of 2. From another address, the same name gets in at once.
        Assert.Equal(LoginResult.Types.Result.ServerIsFull, eve.Read<LoginResult>().Result);
        using var neighbour = new TestClient(server, "127.0.0.2");
        neighbour.Enter("Eve");
    }

    [Fact]
    public void Unfinished_UDP_handshakes_from_one_address_do_not_block_others()
    {
        Restart(Limits.Load() with { MaxPlayers = 5, MaxPerAddress = 2 });
        var address = new IPEndPoint(IPAddress.Loopback, server.Port);
        using var attacker = new ReliableUdp(5, new IPEndPoint(IPAddress.Parse("127.0.0.2"), 0));
        // As many handshakes as the server has places for players. A single Tick begins them, and
        // as no other follows, they stay unfinished.
        for (int i = 0; i < 5; i++) attacker.ConnectServer(address);
        attacker.Tick(out _, out _);
        server.Update();

        using var client = new ReliableUdp(1, new IPEndPoint(IPAddress.Parse("127.0.0.3"), 0));
        client.ConnectServer(address);
        Assert.True(SpinWait.SpinUntil(IsConnected, TimeSpan.FromSeconds(4)));

        // Neither side runs by itself here, so each attempt has to advance both the server and the
        // client.
        bool IsConnected()
        {
            server.Update();
            return client.Tick(out _, out _) == Enet.EventKind.Connected;
        }
    }

    [Fact]
    public void A_damaged_server_key_is_reported_instead_of_replaced()
    {
        // The server from the constructor has already created this key. Each damaged version must
        // cause an error that names the file, and must still be there unchanged afterwards.
        string file = Path.Combine(folder, "server_key.pem"), key = File.ReadAllText(file);
        using var log = new LogWriter(Stream.Null);
        using var other = RSA.Create(1024);
        // The last entry is well-formed but only the public half of another key, so it can't serve
        // as the server's key.
        foreach (string damaged in (string[])["", key[..(key.Length / 2)], key.Replace('A', '*'), key.Remove(100, 64), other.ExportSubjectPublicKeyInfoPem()])
        {
            File.WriteAllText(file, damaged);
            Assert.Contains(file, Assert.Throws<InvalidDataException>(() => ServerKey.LoadOrCreate(folder, log)).Message);
            Assert.Equal(damaged, File.ReadAllText(file));
        }
    }

    /// <summary>
    /// Starts a new server with other limits on the same data folder. The old one must be closed
    /// first, along with its port, so clients have to be created after this call.
    /// </summary>
    private void Restart(Limits limits)
    {
        server.Dispose();
        server = new Server(new Options { Port = 0, Data = folder }, config, EveningConfig.Load(), limits);
    }
}
