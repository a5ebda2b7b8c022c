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
    /// <summary>The maximum length of an action's name, in characters. Longer ones are not broadcast.</summary>
    private const int MaxActionLength = 16;

    private readonly Options options;
    private readonly Limits limits;
    private readonly VoiceStorage voices;
    private readonly CombatConfig config;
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

    public Valley(Options options, CombatConfig config, EveningConfig evening, Limits limits, VoiceStorage voices, IReadOnlyList<PlayerRecord> playerRecords)
    {
        (this.options, this.config, this.evening, this.limits, this.voices) = (options, config, evening, limits, voices);
        start = options.Clock.GetTimestamp();
        world = new World(limits.SightRange, playerRecords);
        playerSpawner = new PlayerSpawner(world, config, evening.Entrances);
        combat = new Combat(world, config);
        drops = new Drops(world, config, limits);
        consumables = new Consumables(world, combat, config);
        chests = new Chests(world, config);
        lanterns = new Lanterns(world, evening, config.Players.InteractionRange);
        dayClock = new DayClock(evening, options.Clock);
        dayClock.DayEnded += lanterns.ExtinguishAll;
        creatures = new CreatureManager(new CreatureContext(world, Ground.Load(options.Land), combat, drops, lanterns, dayClock, config));
        swarms = new Swarms(world, combat, dayClock, config, limits.SightRange);
    }

    /// <summary>Advances the world time, and updates all systems of the world.</summary>
    public void Update()
    {
        world.Now = options.Clock.GetElapsedTime(start).TotalSeconds;
        combat.Update();
        creatures.Update();
        swarms.Update();
        drops.Update();
        if (dayClock.Update(world.Now)) BroadcastTime();
    }

    /// <summary>Sends the time of day to all players, whose own clocks drift away from that of the server.</summary>
    public void BroadcastTime() => world.Broadcast(dayClock.At(world.Now));

    // ---- Coming and going ------------------------------------------------------------------------------------

    public void Enter(Session session, EnterWorld enter)
    {
        if (session.Entity is not null) Leave(session);
        var entity = session.Entity = playerSpawner.Spawn(session, enter.Entrance);
        entity.PlayerRecord.IsInVaults = false;
        entity.Character.Wears.Clear();
        entity.Character.Wears.Add(enter.Wears.Take(limits.MaxAppearanceValues));
        world.Add(entity);
        SendInitialState(session);
    }

    public void Leave(Session session)
    {
        RememberExit(session.Entity!);
        world.Remove(session.Entity!);
        (session.PlayerRecord!.LastEntity, session.Entity) = (session.Entity, null);
    }

    /// <summary>
    /// Moves a player to a new private instance, or spawns him there after a login. Other players don't see him, but he still receives the
    /// global chat.
    /// </summary>
    public void MoveToPrivateInstance(Session session)
    {
        if (session.Entity is { } entity)
        {
            RememberExit(entity);
            world.MoveToPrivateInstance(entity);
            return;
        }

        session.Entity = playerSpawner.Spawn(session, EnterWorld.Types.Entrance.Watchtower);
        session.Entity.InstanceId = world.CreateId();
        world.Add(session.Entity);
    }

    /// <summary>
    /// Moves a player to a new private instance of the vaults, with the boss if the client sends a position for it. Without one, a player who was
    /// disconnected in a private instance returns to it. Doesn't check the door: see <see cref="PlayerRecord.IsInVaults"/>.
    /// </summary>
    public void EnterVaults(Session session, EnterVaults enter)
    {
        if (enter is not { Place.IsFinite: true, Keeper: null or { IsFinite: true }, Refuge.IsFinite: true }) return;
        if (session.Entity is null && enter.Keeper is null && session.PlayerRecord!.LastEntity is { InstanceId: not 0 } lastEntity) ReturnToInstance(session, lastEntity, enter.Place);
        else MoveToPrivateInstance(session);
        var entity = session.Entity!;
        entity.RespawnPlace = enter.Refuge;
        world.MoveTo(entity, enter.Place);
        SendInitialState(session);
        uint instanceId = entity.InstanceId;
        if (enter.Keeper is { } keeper) creatures.AddBoss(instanceId, keeper, () => OnBossDefeated(entity.PlayerRecord, instanceId));
    }

    private void ReturnToInstance(Session session, Entity lastEntity, Place place)
    {
        var entity = session.Entity = PlayerSpawner.Restore(lastEntity, session, place, lastEntity.InstanceId);
        world.Add(entity);
        // The boss goes on attacking the player, wherever he stands. Otherwise it would give up, and return to full health.
        foreach (var threats in entity.VisibleEntities.Select(static creature => creature.CombatState.DamageByAttacker))
            if (threats.Remove(lastEntity, out int damage)) threats[entity] = damage;
    }

    private void SendInitialState(Session session)
    {
        var entity = session.Entity!;
        session.Send(new WorldEntered
        {
            Self = entity.Character,
            Near = { entity.VisibleEntities.Select(static other => other.Character) },
            Time = dayClock.At(world.Now),
            IsBossDefeated = entity.InstanceId != 0 && entity.PlayerRecord.LastVictory == entity.InstanceId,
        });
        consumables.SendInventory(entity);
        session.Send(lanterns.StateMessage);
    }

    /// <summary>Stores where a player leaves the valley, and whether he is at the open door of the vaults. Ignored in a private instance.</summary>
    private void RememberExit(Entity entity)
    {
        if (entity.InstanceId != 0) return;
        entity.ExitPlace = entity.Character.Place.Clone();
        entity.PlayerRecord.IsInVaults = lanterns.AreVaultsOpen && entity.CanReach(evening.DoorSpot, config.Players.InteractionRange);
    }

    /// <summary>
    /// Ends the night after a player has defeated the boss of the vaults, and notifies all players. If it is day already, notifies only that
    /// player. The night goes on if he didn't enter the vaults by their open door, or if it has closed since.
    /// </summary>
    private void OnBossDefeated(PlayerRecord player, uint instanceId)
    {
        player.LastVictory = instanceId;
        if (!player.IsInVaults || !lanterns.AreVaultsOpen) return;
        var news = new Dawn { Name = player.Name };
        if (dayClock.EndNight(world.Now))
        {
            world.Broadcast(news);
            BroadcastTime();
        }
        else
        {
            player.Session?.Send(news);
        }
    }

    // ---- What players do -------------------------------------------------------------------------------------

    public void Receive(Entity entity, MessageId id, ReadOnlySpan<byte> body)
    {
        switch (id)
        {
            case MessageId.Move:
                Move(entity, Incoming.Parse<Messages.Move>(body));
                break;
            case MessageId.Stop:
                Stop(entity, Incoming.Parse<Messages.Stop>(body));
                break;
            case MessageId.Turn:
                Turn(entity, Incoming.Parse<Messages.Turn>(body));
                break;
            case MessageId.Act:
                var act = Incoming.Parse<Act>(body);
                if (act.Action.Length > MaxActionLength) break;
                act.Character = entity.Id;
                World.BroadcastToOthers(entity, act);
                break;
            case MessageId.Wear:
                Wear(entity, Incoming.Parse<Messages.Wear>(body));
                break;
            case MessageId.Chat:
                RelayChat(entity, Incoming.Parse<Chat>(body));
                break;
            case MessageId.Use:
                combat.Use(entity, Incoming.Parse<Use>(body));
                break;
            case MessageId.HitSeen:
                var seen = Incoming.Parse<HitSeen>(body);
                if (TryMove(entity, seen.Place)) combat.DecideHit(entity, seen.Character);
                break;
            case MessageId.SwarmBlow:
                swarms.Receive(entity, Incoming.Parse<SwarmBlow>(body));
                break;
            case MessageId.Rise:
                ReviveOrRespawn(entity, Incoming.Parse<Messages.Rise>(body).Character);
                break;
            case MessageId.Take:
                drops.PickUp(entity, Incoming.Parse<Take>(body).Drop);
                break;
            case MessageId.UseThing:
                consumables.Use(entity, Incoming.Parse<UseThing>(body).Item);
                break;
            case MessageId.LayDown:
                drops.DropItem(entity, Incoming.Parse<LayDown>(body).Thing ?? new Thing());
                break;
            case MessageId.Find:
                chests.Open(entity, Incoming.Parse<Find>(body).Find_);
                break;
            case MessageId.Lit:
                foreach (uint light in Incoming.Parse<Lit>(body).Lights.Take(1)) lanterns.Light(entity, light);
                break;
        }
    }

    private static void Turn(Entity entity, Turn turn)
    {
        if (!float.IsFinite(turn.Yaw) || entity.Character.IsDown) return;
        entity.Character.Place.Yaw = turn.Yaw;
        turn.Character = entity.Id;
        World.BroadcastToOthers(entity, turn);
    }

    /// <summary>Returns the gait, or <see cref="Gait.OnFoot"/> for an unknown value, which would cause errors in other clients.</summary>
    private static Gait KnownOrDefault(Gait gait) => Enum.IsDefined(gait) ? gait : Gait.OnFoot;

    private void Wear(Entity entity, Wear wear)
    {
        if (wear.Wears.Count > limits.MaxAppearanceValues) return;
        entity.Character.Wears.Clear();
        entity.Character.Wears.Add(wear.Wears);
        wear.Character = entity.Id;
        World.BroadcastToOthers(entity, wear);
    }

    private void Move(Entity entity, Move move)
    {
        if (!float.IsFinite(move.Speed) || !TryMove(entity, move.Place)) return;
        entity.Character.Speed = move.Speed = Math.Clamp(move.Speed, 0, limits.MaxSpeed);
        entity.Character.Gait = move.Gait = KnownOrDefault(move.Gait);
        move.Character = entity.Id;
        World.BroadcastToOthers(entity, move);
    }

    private void Stop(Entity entity, Stop stop)
    {
        // The position where a defeated player came to lie. A report without IsDown was sent before the client received the defeat.
        bool isFinal = stop.IsDown && entity is { Character.IsDown: true, MayReportFinalPosition: true };
        if (isFinal) entity.MayReportFinalPosition = false;
        if (!TryMove(entity, stop.Place, isFinal)) return;
        // A defeat ends riding and flying.
        stop.Gait = entity.Character.IsDown ? Gait.OnFoot : KnownOrDefault(stop.Gait);
        (entity.Character.Speed, entity.Character.Gait) = (0, stop.Gait);
        stop.Character = entity.Id;
        World.BroadcastToOthers(entity, stop);
    }

    private void RelayChat(Entity entity, Chat chat)
    {
        chat.Seconds = voices.LengthOf(chat.Voice);
        if (chat.Seconds == 0) chat.Voice = "";
        if (chat.Text.Length + chat.Voice.Length == 0 || chat.Text.Length > limits.MaxTextLength || chat.Text.Any(PlayerNames.IsControlOrBidi) || !entity.PlayerRecord.ChatLimiter.TryTake(1)) return;
        (chat.Character, chat.Name) = (entity.Id, entity.Character.Name);
        if (chat.Channel == Chat.Types.Channel.World) world.Broadcast(chat);
        else World.BroadcastAround(entity, chat);
    }

    /// <summary>
    /// Revives another player who is near enough, or respawns a defeated one who gives up. A respawn is on the green or outside the boss's
    /// hall, with full health and starting items.
    /// </summary>
    /// <param name="defeated">The id of the player to revive; 0 to give up.</param>
    private void ReviveOrRespawn(Entity entity, uint defeated)
    {
        if (defeated != 0)
        {
            combat.Revive(entity, defeated);
        }
        else if (entity.Character.IsDown)
        {
            combat.ReviveAt(entity, entity.RespawnPlace?.Clone() ?? playerSpawner.ChooseGreenSpawnPoint(entity.Id), config.Players.Health);
            consumables.RefillStartingItems(entity);
        }
    }

    /// <summary>
    /// Movement validation: moves a player to the position sent by the client if the maximum speed allows that distance. Obstacles aren't
    /// checked. Otherwise sends the last valid position back and returns false.
    /// </summary>
    /// <param name="mayBeDown">Whether to accept the position from a defeated player.</param>
    private bool TryMove(Entity entity, Place? place, bool mayBeDown = false)
    {
        if (place is { IsFinite: true } && (mayBeDown || !entity.Character.IsDown) && entity.PlayerRecord.MovementLimiter.TryTake(entity.Character.Place.DistanceTo(place)))
        {
            world.MoveTo(entity, place);
            return true;
        }

        entity.Session!.Send(new Stop { Character = entity.Id, Place = entity.Character.Place });
        return false;
    }
}
