using System.Diagnostics;
using System.Numerics;
using GameServer.Messages;
using Google.Protobuf;

namespace GameServer;

/// <summary>The valley with all who walk in it. Everybody is told what those near them do.</summary>
internal sealed class World(Options options)
{
    private const float DayLength = 24 * 60;
    private const float FirstHour = 9;

    /// <summary>Whoever is in sight stays there for a few more steps, or they would come and go at its edge.</summary>
    private const float KeptInSight = 1.1f;

    private static readonly Place villageGreen = new() { X = 149, Y = 2.2f, Z = 120 }, watchtower = new() { X = 98.6f, Y = 27, Z = 203, Yaw = 130 };

    private readonly long start = Stopwatch.GetTimestamp();
    private readonly List<Session> players = [];
    private uint lastId;

    public TimeOfDay Time => new()
    {
        Hour = (float)((FirstHour + (Stopwatch.GetElapsedTime(start).TotalSeconds / DayLength * 24)) % 24),
        DayLength = DayLength,
    };

    public void Enter(Session player, EnterWorld.Types.Entrance entrance)
    {
        if (player.Character is not null) Leave(player);
        player.Character = CreateCharacter(player, entrance == EnterWorld.Types.Entrance.Watchtower ? watchtower : villageGreen);
        player.Near.UnionWith(players.Where(other => IsInSight(player, other)));
        player.Send(new WorldEntered { Self = player.Character, Near = { player.Near.Select(static other => other.Character) }, Time = Time });
        foreach (var other in player.Near) Show(player, other);
        players.Add(player);
    }

    public void Leave(Session player)
    {
        HideFromAll(player);
        players.Remove(player);
        (player.Character, player.IsAway) = (null, false);
    }

    /// <summary>Nobody sees the player any more, but what is said to the world still reaches them.</summary>
    public void StepAway(Session player)
    {
        HideFromAll(player);
        player.IsAway = true;
        if (player.Character is not null) return;
        player.Character = CreateCharacter(player, watchtower);
        players.Add(player);
    }

    public void Tell(IMessage message) => Tell(players, message);

    // ---- What players do -------------------------------------------------------------------------------------

    public void Receive(Session player, MessageId id, ReadOnlySpan<byte> body)
    {
        switch (id)
        {
            case MessageId.Move:
                Move(player, Messages.Move.Parser.ParseFrom(body));
                break;
            case MessageId.Stop:
                Stop(player, Messages.Stop.Parser.ParseFrom(body));
                break;
            case MessageId.Turn:
                Turn(player, Messages.Turn.Parser.ParseFrom(body));
                break;
            case MessageId.Act:
                var act = Act.Parser.ParseFrom(body);
                act.Character = player.Character!.Id;
                TellNear(player, act);
                break;
            case MessageId.Chat:
                Say(player, Chat.Parser.ParseFrom(body));
                break;
        }
    }

    private static void Turn(Session player, Turn turn)
    {
        if (!float.IsFinite(turn.Yaw)) return;
        player.Character!.Place.Yaw = turn.Yaw;
        turn.Character = player.Character.Id;
        TellNear(player, turn);
    }

    private void Move(Session player, Move move)
    {
        if (!float.IsFinite(move.Speed) || !TryPlace(player, move.Place)) return;
        player.Character!.Speed = move.Speed = Math.Clamp(move.Speed, 0, options.Speed);
        move.Character = player.Character.Id;
        TellNear(player, move);
    }

    private void Stop(Session player, Stop stop)
    {
        if (!TryPlace(player, stop.Place)) return;
        player.Character!.Speed = 0;
        stop.Character = player.Character.Id;
        TellNear(player, stop);
    }

    private void Say(Session player, Chat chat)
    {
        if (chat.Text.Length == 0 || chat.Text.Length > options.LongestText || chat.Text.Any(char.IsControl)) return;
        (chat.Character, chat.Name) = (player.Character!.Id, player.Name);
        if (chat.Channel == Chat.Types.Channel.World)
        {
            Tell(chat);
            return;
        }

        Tell([player, .. player.Near], chat);
    }

    // ---- Places and sight ------------------------------------------------------------------------------------

    /// <summary>Characters are where their games say, as long as they could have got there. Otherwise they are put back.</summary>
    private bool TryPlace(Session player, Place? place)
    {
        var character = player.Character!;
        if (place is null || !float.IsFinite(place.Yaw) || !player.Steps.TryTake(Distance(character.Place, place)))
        {
            player.Send(new Stop { Character = character.Id, Place = character.Place });
            return false;
        }

        character.Place = place;
        LookAround(player);
        return true;
    }

    private void LookAround(Session player)
    {
        foreach (var other in players)
        {
            bool isInSight = IsInSight(player, other);
            if (other == player || isInSight == player.Near.Contains(other)) continue;
            Action<Session, Session> change = isInSight ? Show : Hide;
            change(player, other);
            change(other, player);
        }
    }

    private static void Show(Session player, Session viewer)
    {
        viewer.Near.Add(player);
        viewer.Send(new Appear { Character = player.Character });
    }

    private static void Hide(Session player, Session viewer)
    {
        viewer.Near.Remove(player);
        viewer.Send(new Leave { Character = player.Character!.Id });
    }

    private static void HideFromAll(Session player)
    {
        foreach (var other in player.Near) Hide(player, other);
        player.Near.Clear();
    }

    private static void TellNear(Session player, IMessage message) => Tell(player.Near, message);

    private static void Tell(IReadOnlyCollection<Session> players, IMessage message)
    {
        if (players.Count == 0) return;
        var packet = new Packet(message);
        foreach (var player in players) player.Send(packet);
    }

    private bool IsInSight(Session player, Session other) =>
        !player.IsAway && !other.IsAway && Distance(player.Character!.Place, other.Character!.Place) < options.Sight * (player.Near.Contains(other) ? KeptInSight : 1);

    private static float Distance(Place from, Place to) => Vector3.Distance(new(from.X, from.Y, from.Z), new(to.X, to.Y, to.Z));

    /// <summary>Newcomers stand in a circle, so that nobody stands in another.</summary>
    private Character CreateCharacter(Session player, Place entrance)
    {
        var (sine, cosine) = MathF.SinCos(++lastId * 2.4f);
        var place = new Place { X = entrance.X + (sine * 1.2f), Y = entrance.Y, Z = entrance.Z + (cosine * 1.2f), Yaw = entrance.Yaw };
        return new Character { Id = lastId, Name = player.Name, Place = place };
    }
}
