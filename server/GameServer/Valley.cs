using GameServer.Creatures;
using GameServer.Evenings;
using GameServer.Fights;
using GameServer.Land;
using GameServer.Loot;
using GameServer.Messages;

namespace GameServer;

/// <summary>The game world of the valley: handles the players' messages and updates all systems.</summary>
internal sealed class Valley
{
    /// <summary>The maximum length of an action's name.</summary>
    private const int LongestAction = 16;

    private readonly Options options;
    private readonly Limits limits;
    private readonly VoiceShelf voices;
    private readonly FightNumbers numbers;
    private readonly EveningNumbers evening;
    private readonly World world;
    private readonly Arrivals arrivals;
    private readonly Combat combat;
    private readonly Drops drops;
    private readonly Pantry pantry;
    private readonly Finds finds;
    private readonly Wildlife wildlife;
    private readonly Swarms swarms;
    private readonly Hours hours;
    private readonly Lanterns lanterns;
    private readonly long start;

    public Valley(Options options, FightNumbers numbers, EveningNumbers evening, Limits limits, VoiceShelf voices)
    {
        (this.options, this.numbers, this.evening, this.limits, this.voices) = (options, numbers, evening, limits, voices);
        start = options.Clock.GetTimestamp();
        world = new World(limits.Sight);
        arrivals = new Arrivals(world, numbers, evening.Entrances);
        combat = new Combat(world, numbers);
        drops = new Drops(world, numbers, limits);
        pantry = new Pantry(world, combat, numbers);
        finds = new Finds(world, numbers);
        lanterns = new Lanterns(world, evening, numbers.People.Hand);
        hours = new Hours(evening);
        hours.Over += lanterns.PutOut;
        wildlife = new Wildlife(new Surroundings(world, Ground.Load(options.Land), combat, drops, lanterns, hours, numbers));
        swarms = new Swarms(world, combat, hours, numbers, limits.Sight);
    }

    /// <summary>Updates all systems of the world.</summary>
    public void Update()
    {
        world.Now = options.Clock.GetElapsedTime(start).TotalSeconds;
        combat.Update();
        wildlife.Update();
        swarms.Update();
        drops.Update();
        if (hours.Update(world.Now)) TellTime();
    }

    /// <summary>Sends the time of day to all players. Their clocks drift away from that of the server.</summary>
    public void TellTime() => world.Tell(hours.At(world.Now));

    // ---- Coming and going ------------------------------------------------------------------------------------

    public void Enter(Session player, EnterWorld enter)
    {
        if (player.Being is not null) Leave(player);
        var being = player.Being = arrivals.LetIn(player, enter.Entrance);
        being.Guest.IsBelow = false;
        being.Character.Wears.Clear();
        being.Character.Wears.Add(enter.Wears.Take(limits.MostWorn));
        world.Add(being);
        Welcome(player);
    }

    public void Leave(Session player)
    {
        NoteWayOut(player.Being!);
        world.Remove(player.Being!);
        (player.Guest!.Before, player.Being) = (player.Being, null);
    }

    /// <summary>Moves a player to a private instance. No other player sees him there, but he still receives the global chat.</summary>
    public void StepAway(Session player)
    {
        if (player.Being is { } being)
        {
            NoteWayOut(being);
            world.TakeAway(being);
            return;
        }

        player.Being = arrivals.LetIn(player, EnterWorld.Types.Entrance.Watchtower);
        player.Being.Realm = world.CreateId();
        world.Add(player.Being);
    }

    /// <summary>Moves a player to a private instance of the vaults, with their boss if the client asks for it.</summary>
    public void EnterVaults(Session player, EnterVaults enter)
    {
        if (enter is not { Place.IsSound: true, Keeper: null or { IsSound: true }, Refuge.IsSound: true }) return;
        StepAway(player);
        var being = player.Being!;
        being.Refuge = enter.Refuge;
        world.Put(being, enter.Place);
        Welcome(player);
        if (enter.Keeper is { } keeper) wildlife.AddKeeper(being.Realm, keeper, () => EndNight(player));
    }

    private void Welcome(Session player)
    {
        var being = player.Being!;
        player.Send(new WorldEntered { Self = being.Character, Near = { being.Near.Select(static other => other.Character) }, Time = hours.At(world.Now) });
        pantry.Welcome(being);
        player.Send(lanterns.News);
    }

    /// <summary>Stores the position at which a player leaves the valley. At the open door of the vaults, this means that he enters them.</summary>
    private void NoteWayOut(Being being)
    {
        if (being.Realm != 0) return;
        being.Left = being.Character.Place.Clone();
        being.Guest.IsBelow = lanterns.DoOpenVaults && being.CanReach(evening.DoorSpot, numbers.People.Hand);
    }

    /// <summary>
    /// Ends the night after a player has defeated the boss of the vaults. If another player was faster, only this one is notified, and sees
    /// the same morning.
    /// </summary>
    private void EndNight(Session by)
    {
        if (!by.Guest!.IsBelow || !lanterns.DoOpenVaults) return;
        var news = new Dawn { Name = by.Guest.Name };
        if (hours.Dawn(world.Now))
        {
            world.Tell(news);
            TellTime();
        }
        else
        {
            by.Send(news);
        }
    }

    // ---- What players do -------------------------------------------------------------------------------------

    public void Receive(Being being, MessageId id, ReadOnlySpan<byte> body)
    {
        switch (id)
        {
            case MessageId.Move:
                Move(being, Incoming.Parse<Messages.Move>(body));
                break;
            case MessageId.Stop:
                Stop(being, Incoming.Parse<Messages.Stop>(body));
                break;
            case MessageId.Turn:
                Turn(being, Incoming.Parse<Messages.Turn>(body));
                break;
            case MessageId.Act:
                var act = Incoming.Parse<Act>(body);
                if (act.Action.Length > LongestAction) break;
                act.Character = being.Id;
                World.TellOthers(being, act);
                break;
            case MessageId.Wear:
                Wear(being, Incoming.Parse<Messages.Wear>(body));
                break;
            case MessageId.Chat:
                Say(being, Incoming.Parse<Chat>(body));
                break;
            case MessageId.Use:
                combat.Use(being, Incoming.Parse<Use>(body));
                break;
            case MessageId.SwarmBlow:
                swarms.Receive(being, Incoming.Parse<SwarmBlow>(body));
                break;
            case MessageId.Rise:
                Rise(being, Incoming.Parse<Messages.Rise>(body).Character);
                break;
            case MessageId.Take:
                drops.Take(being, Incoming.Parse<Take>(body).Drop);
                break;
            case MessageId.UseThing:
                pantry.Use(being, Incoming.Parse<UseThing>(body).Item);
                break;
            case MessageId.LayDown:
                drops.LayDown(being, Incoming.Parse<LayDown>(body).Thing ?? new Thing());
                break;
            case MessageId.Find:
                finds.Open(being, Incoming.Parse<Find>(body).Find_);
                break;
            case MessageId.Lit:
                foreach (uint light in Incoming.Parse<Lit>(body).Lights.Take(1)) lanterns.Light(being, light);
                break;
        }
    }

    private static void Turn(Being being, Turn turn)
    {
        if (!float.IsFinite(turn.Yaw) || being.Character.IsDown) return;
        being.Character.Place.Yaw = turn.Yaw;
        turn.Character = being.Id;
        World.TellOthers(being, turn);
    }

    /// <summary>Returns the gait, or walking for an unknown value, which would cause errors in other clients.</summary>
    private static Gait Known(Gait gait) => Enum.IsDefined(gait) ? gait : Gait.OnFoot;

    private void Wear(Being being, Wear wear)
    {
        if (wear.Wears.Count > limits.MostWorn) return;
        being.Character.Wears.Clear();
        being.Character.Wears.Add(wear.Wears);
        wear.Character = being.Id;
        World.TellOthers(being, wear);
    }

    private void Move(Being being, Move move)
    {
        if (!float.IsFinite(move.Speed) || !TryPlace(being, move.Place)) return;
        being.Character.Speed = move.Speed = Math.Clamp(move.Speed, 0, limits.Speed);
        being.Character.Gait = move.Gait = Known(move.Gait);
        move.Character = being.Id;
        World.TellOthers(being, move);
    }

    private void Stop(Being being, Stop stop)
    {
        bool isFirstAfterDefeat = being.Character.IsDown && being.MayReportDefeat;
        being.MayReportDefeat = false;
        if (!TryPlace(being, stop.Place, isFirstAfterDefeat)) return;
        // The client may have sent this before it received the defeat, which ends riding and flying.
        stop.Gait = being.Character.IsDown ? Gait.OnFoot : Known(stop.Gait);
        (being.Character.Speed, being.Character.Gait) = (0, stop.Gait);
        stop.Character = being.Id;
        World.TellOthers(being, stop);
    }

    private void Say(Being being, Chat chat)
    {
        chat.Seconds = voices.LengthOf(chat.Voice);
        if (chat.Seconds == 0) chat.Voice = "";
        if (chat.Text.Length + chat.Voice.Length == 0 || chat.Text.Length > limits.LongestText || chat.Text.Any(Names.DisturbsLine) || !being.Guest.Lines.TryTake(1)) return;
        (chat.Character, chat.Name) = (being.Id, being.Character.Name);
        if (chat.Channel == Chat.Types.Channel.World) world.Tell(chat);
        else World.TellAround(being, chat);
    }

    /// <summary>
    /// Revives another player. With the id 0, a defeated player gives up: he respawns on the green or outside the boss's hall, with new
    /// starting items.
    /// </summary>
    private void Rise(Being being, uint fallen)
    {
        if (fallen != 0)
        {
            combat.HelpUp(being, fallen);
        }
        else if (being.Character.IsDown)
        {
            combat.Raise(being, being.Refuge?.Clone() ?? arrivals.PlaceOnGreen(being.Id), numbers.People.Health);
            pantry.Provide(being);
        }
    }

    /// <summary>
    /// Movement validation: accepts the position sent by a client if the distance is possible, and otherwise sends back the last valid one.
    /// </summary>
    /// <param name="mayBeDown">Whether to accept it from a defeated player.</param>
    private bool TryPlace(Being being, Place? place, bool mayBeDown = false)
    {
        if (place is { IsSound: true } && (mayBeDown || !being.Character.IsDown) && being.Guest.Steps.TryTake(being.Character.Place.DistanceTo(place)))
        {
            world.Put(being, place);
            return true;
        }

        being.Player!.Send(new Stop { Character = being.Id, Place = being.Character.Place });
        return false;
    }
}
