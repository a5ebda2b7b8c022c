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
    private readonly VoiceStorage voices;
    private readonly CombatConfig numbers;
    private readonly EveningConfig evening;
    private readonly World world;
    private readonly PlayerSpawner playerSpawner;
    private readonly Combat combat;
    private readonly Drops drops;
    private readonly Consumables consumables;
    private readonly Chests chests;
    private readonly CreatureManager creatures;
    private readonly Swarms swarms;
    private readonly DayClock dayClock;
    private readonly Lanterns lanterns;
    private readonly long start;

    public Valley(Options options, CombatConfig numbers, EveningConfig evening, Limits limits, VoiceStorage voices)
    {
        (this.options, this.numbers, this.evening, this.limits, this.voices) = (options, numbers, evening, limits, voices);
        start = options.Clock.GetTimestamp();
        world = new World(limits.SightRange);
        playerSpawner = new PlayerSpawner(world, numbers, evening.Entrances);
        combat = new Combat(world, numbers);
        drops = new Drops(world, numbers, limits);
        consumables = new Consumables(world, combat, numbers);
        chests = new Chests(world, numbers);
        lanterns = new Lanterns(world, evening, numbers.Players.InteractionRange);
        dayClock = new DayClock(evening);
        dayClock.DayEnded += lanterns.ExtinguishAll;
        creatures = new CreatureManager(new CreatureContext(world, Ground.Load(options.Land), combat, drops, lanterns, dayClock, numbers));
        swarms = new Swarms(world, combat, dayClock, numbers, limits.SightRange);
    }

    /// <summary>Updates all systems of the world.</summary>
    public void Update()
    {
        world.Now = options.Clock.GetElapsedTime(start).TotalSeconds;
        combat.Update();
        creatures.Update();
        swarms.Update();
        drops.Update();
        if (dayClock.Update(world.Now)) BroadcastTime();
    }

    /// <summary>Sends the time of day to all players. Their clocks drift away from that of the server.</summary>
    public void BroadcastTime() => world.Broadcast(dayClock.At(world.Now));

    // ---- Coming and going ------------------------------------------------------------------------------------

    public void Enter(Session player, EnterWorld enter)
    {
        if (player.Entity is not null) Leave(player);
        var being = player.Entity = playerSpawner.Spawn(player, enter.Entrance);
        being.PlayerRecord.IsInVaults = false;
        being.Character.Wears.Clear();
        being.Character.Wears.Add(enter.Wears.Take(limits.MaxAppearanceValues));
        world.Add(being);
        SendInitialState(player);
    }

    public void Leave(Session player)
    {
        RememberExit(player.Entity!);
        world.Remove(player.Entity!);
        (player.PlayerRecord!.LastEntity, player.Entity) = (player.Entity, null);
    }

    /// <summary>Moves a player to a private instance. No other player sees him there, but he still receives the global chat.</summary>
    public void MoveToPrivateInstance(Session player)
    {
        if (player.Entity is { } being)
        {
            RememberExit(being);
            world.MoveToPrivateInstance(being);
            return;
        }

        player.Entity = playerSpawner.Spawn(player, EnterWorld.Types.Entrance.Watchtower);
        player.Entity.InstanceId = world.CreateId();
        world.Add(player.Entity);
    }

    /// <summary>Moves a player to a private instance of the vaults, with their boss if the client asks for it.</summary>
    public void EnterVaults(Session player, EnterVaults enter)
    {
        if (enter is not { Place.IsSound: true, Keeper: null or { IsSound: true }, Refuge.IsSound: true }) return;
        MoveToPrivateInstance(player);
        var being = player.Entity!;
        being.RespawnPlace = enter.Refuge;
        world.MoveTo(being, enter.Place);
        SendInitialState(player);
        if (enter.Keeper is { } keeper) creatures.AddKeeper(being.InstanceId, keeper, () => EndNight(player));
    }

    private void SendInitialState(Session player)
    {
        var being = player.Entity!;
        player.Send(new WorldEntered { Self = being.Character, Near = { being.VisibleEntities.Select(static other => other.Character) }, Time = dayClock.At(world.Now) });
        consumables.SendInventory(being);
        player.Send(lanterns.StateMessage);
    }

    /// <summary>Stores the position at which a player leaves the valley. At the open door of the vaults, this means that he enters them.</summary>
    private void RememberExit(Entity being)
    {
        if (being.InstanceId != 0) return;
        being.ExitPlace = being.Character.Place.Clone();
        being.PlayerRecord.IsInVaults = lanterns.DoOpenVaults && being.CanReach(evening.DoorSpot, numbers.Players.InteractionRange);
    }

    /// <summary>
    /// Ends the night after a player has defeated the boss of the vaults. If another player was faster, only this one is notified, and sees
    /// the same morning.
    /// </summary>
    private void EndNight(Session by)
    {
        if (!by.PlayerRecord!.IsInVaults || !lanterns.DoOpenVaults) return;
        var news = new Dawn { Name = by.PlayerRecord.Name };
        if (dayClock.Dawn(world.Now))
        {
            world.Broadcast(news);
            BroadcastTime();
        }
        else
        {
            by.Send(news);
        }
    }

    // ---- What players do -------------------------------------------------------------------------------------

    public void Receive(Entity being, MessageId id, ReadOnlySpan<byte> body)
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
                World.BroadcastToOthers(being, act);
                break;
            case MessageId.Wear:
                Wear(being, Incoming.Parse<Messages.Wear>(body));
                break;
            case MessageId.Chat:
                RelayChat(being, Incoming.Parse<Chat>(body));
                break;
            case MessageId.Use:
                combat.Use(being, Incoming.Parse<Use>(body));
                break;
            case MessageId.SwarmBlow:
                swarms.Receive(being, Incoming.Parse<SwarmBlow>(body));
                break;
            case MessageId.Rise:
                ReviveOrRespawn(being, Incoming.Parse<Messages.Rise>(body).Character);
                break;
            case MessageId.Take:
                drops.PickUp(being, Incoming.Parse<Take>(body).Drop);
                break;
            case MessageId.UseThing:
                consumables.Use(being, Incoming.Parse<UseThing>(body).Item);
                break;
            case MessageId.LayDown:
                drops.DropItem(being, Incoming.Parse<LayDown>(body).Thing ?? new Thing());
                break;
            case MessageId.Find:
                chests.Open(being, Incoming.Parse<Find>(body).Find_);
                break;
            case MessageId.Lit:
                foreach (uint light in Incoming.Parse<Lit>(body).Lights.Take(1)) lanterns.Light(being, light);
                break;
        }
    }

    private static void Turn(Entity being, Turn turn)
    {
        if (!float.IsFinite(turn.Yaw) || being.Character.IsDown) return;
        being.Character.Place.Yaw = turn.Yaw;
        turn.Character = being.Id;
        World.BroadcastToOthers(being, turn);
    }

    /// <summary>Returns the gait, or walking for an unknown value, which would cause errors in other clients.</summary>
    private static Gait KnownOrDefault(Gait gait) => Enum.IsDefined(gait) ? gait : Gait.OnFoot;

    private void Wear(Entity being, Wear wear)
    {
        if (wear.Wears.Count > limits.MaxAppearanceValues) return;
        being.Character.Wears.Clear();
        being.Character.Wears.Add(wear.Wears);
        wear.Character = being.Id;
        World.BroadcastToOthers(being, wear);
    }

    private void Move(Entity being, Move move)
    {
        if (!float.IsFinite(move.Speed) || !TryMove(being, move.Place)) return;
        being.Character.Speed = move.Speed = Math.Clamp(move.Speed, 0, limits.MaxSpeed);
        being.Character.Gait = move.Gait = KnownOrDefault(move.Gait);
        move.Character = being.Id;
        World.BroadcastToOthers(being, move);
    }

    private void Stop(Entity being, Stop stop)
    {
        bool isFirstAfterDefeat = being.Character.IsDown && being.MayReportDefeat;
        being.MayReportDefeat = false;
        if (!TryMove(being, stop.Place, isFirstAfterDefeat)) return;
        // The client may have sent this before it received the defeat, which ends riding and flying.
        stop.Gait = being.Character.IsDown ? Gait.OnFoot : KnownOrDefault(stop.Gait);
        (being.Character.Speed, being.Character.Gait) = (0, stop.Gait);
        stop.Character = being.Id;
        World.BroadcastToOthers(being, stop);
    }

    private void RelayChat(Entity being, Chat chat)
    {
        chat.Seconds = voices.LengthOf(chat.Voice);
        if (chat.Seconds == 0) chat.Voice = "";
        if (chat.Text.Length + chat.Voice.Length == 0 || chat.Text.Length > limits.MaxTextLength || chat.Text.Any(PlayerNames.IsControlOrBidi) || !being.PlayerRecord.ChatLimiter.TryTake(1)) return;
        (chat.Character, chat.Name) = (being.Id, being.Character.Name);
        if (chat.Channel == Chat.Types.Channel.World) world.Broadcast(chat);
        else World.BroadcastAround(being, chat);
    }

    /// <summary>
    /// Revives another player. With the id 0, a defeated player gives up: he respawns on the green or outside the boss's hall, with new
    /// starting items.
    /// </summary>
    private void ReviveOrRespawn(Entity being, uint fallen)
    {
        if (fallen != 0)
        {
            combat.Revive(being, fallen);
        }
        else if (being.Character.IsDown)
        {
            combat.ReviveAt(being, being.RespawnPlace?.Clone() ?? playerSpawner.ChooseGreenSpawnPoint(being.Id), numbers.Players.Health);
            consumables.GiveStarterItems(being);
        }
    }

    /// <summary>
    /// Movement validation: accepts the position sent by a client if the distance is possible, and otherwise sends back the last valid one.
    /// </summary>
    /// <param name="mayBeDown">Whether to accept it from a defeated player.</param>
    private bool TryMove(Entity being, Place? place, bool mayBeDown = false)
    {
        if (place is { IsSound: true } && (mayBeDown || !being.Character.IsDown) && being.PlayerRecord.MovementLimiter.TryTake(being.Character.Place.DistanceTo(place)))
        {
            world.MoveTo(being, place);
            return true;
        }

        being.Session!.Send(new Stop { Character = being.Id, Place = being.Character.Place });
        return false;
    }
}
