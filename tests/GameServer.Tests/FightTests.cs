/*
 * Tests the fighting rules from the outside: a server runs with a small configured world, and test
 * clients send requests and check the messages they receive. Most tests call Start first, then let
 * players enter and wait for the message that proves a step before they send the next one. Where
 * nothing may happen, a Ping marks the end: its answer comes after the effects of the requests
 * sent before it on the same connection, so the messages up to it can be searched. The test
 * framework creates an instance for each test, which gives each its own server, clock and folder.
 */
using System.Runtime.InteropServices;
using GameServer.Evenings;
using GameServer.Fights;
using GameServer.Messages;
using Google.Protobuf;

namespace GameServer.Tests;

/// <summary>Players fight a creature next to the village green. The game world runs about twenty times as fast as usual.</summary>
public sealed class FightTests : IDisposable
{
    /// <summary>
    /// The ids of skills, which have to match those in the loaded configuration, because Start
    /// keeps them as they are there.
    /// </summary>
    private const uint Moths = 1, MillWheel = 2, ThrownLantern = 3, LiveWire = 4, SharedLight = 5, Wisps = 7, Knell = 108;
    /// <summary>
    /// Bread is the id of an item. The other two are sent in Find, as is 1 for the chest.
    /// </summary>
    private const uint Bread = 6, Wheel = 2, Strongbox = 3;

    private readonly string folder = Directory.CreateTempSubdirectory("velmora-fights-").FullName;
    private readonly Rounds clock = new();
    /// <summary>
    /// Null until the test calls Start or creates a server itself. Clients and Dispose depend on
    /// it.
    /// </summary>
    private Server server = null!;

    /// <summary>
    /// The server has to stop before its data folder is deleted.
    /// </summary>
    public void Dispose()
    {
        server.Dispose();
        TemporaryFolder.Delete(folder);
    }

    [Fact]
    public void Two_players_fight_a_creature_together_and_only_the_owner_of_its_loot_can_take_it()
    {
        Start(damage: 20, aggroRange: 0);
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        var creature = Assert.Single(ada.Enter("Ada").Near);
        bob.Enter("Bob");
        Assert.Equal((301u, 60u, 60u), (creature.Kind, creature.Health, creature.MostHealth));

        // The server has to ignore this skill: the first use that Bob hears of is the next one,
        // Moths.
        Strike(ada, Knell, creature);
        Strike(ada, Moths, creature);
        Assert.Equal(Moths, bob.Await<Use>().Skill);
        var blow = ada.Await<Blow>(blow => blow.Character == ada.Id);
        // Moths takes 30 of the creature's 60 health. Other tests rely on this too, when they need
        // a second hit to defeat it.
        Assert.Equal(new Hurt { Target = creature.Id, Amount = 30, Health = 30 }, Assert.Single(blow.Hurt));
        Assert.Equal(blow, bob.Await<Blow>(blow => blow.Character == ada.Id));

        // It fights back.
        ada.Await<Blow>(blow => blow.Character == creature.Id);
        bob.Send(new Use { Skill = SharedLight, Target = ada.Id });
        Assert.Equal(200u, ada.Await<Blow>(blow => blow.Character == bob.Id).Hurt.Single().Health);
        Strike(bob, Wisps, creature);
        Assert.Equal(bob.Id, ada.Await<Fall>().By);

        // Both players' messages are read up to the Leave that follows the defeat. Together they
        // may contain just one Drop, so the loot is announced to its owner and not to the other
        // player.
        var heard = (Ada: ada.ReadUntil<Leave>(), Bob: bob.ReadUntil<Leave>());
        var drop = Assert.Single(heard.Ada.Concat(heard.Bob).OfType<Drop>());
        var (owner, other) = drop.Owner == ada.Id ? (ada, bob) : (bob, ada);
        // Both go to the drop, so that distance can't be the reason why one of them doesn't get
        // it.
        foreach (var player in (TestClient[])[owner, other]) player.Send(new Move { Place = drop.Place });
        other.Send(new Take { Drop = drop.Drop_ });
        // Without the Ping, the test couldn't tell a refused Take from one that hasn't been
        // answered yet.
        other.Send(new Ping());
        Assert.Empty(other.ReadUntil<Ping>().OfType<Take>());
        owner.Send(new Take { Drop = drop.Drop_ });
        Assert.Equal(owner.Id, owner.Await<Take>().Character);
    }

    [Fact]
    public void A_skill_on_cooldown_has_no_effect()
    {
        Start(damage: 1, aggroRange: 0);
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        var creature = Assert.Single(ada.Enter("Ada").Near);
        bob.Enter("Bob");
        Strike(ada, Moths, creature);
        // By the time the creature fights back, only the cooldown prevents another use.
        ada.Await<Blow>(blow => blow.Character == creature.Id);
        // If this second use worked, it would take the remaining 30 health and Ada would defeat
        // the creature. It is Bob's Wisps that has to do it.
        Strike(ada, Moths, creature);
        Strike(bob, Wisps, creature);
        Assert.Equal(bob.Id, ada.Await<Fall>().By);
    }

    [Fact]
    public void A_defeated_creature_respawns_with_full_health_and_is_announced_as_spawning()
    {
        Start(damage: 1, aggroRange: 0);
        using var ada = new TestClient(server);
        var creature = Assert.Single(ada.Enter("Ada").Near);
        Strike(ada, Moths, creature);
        ada.Await<Blow>(blow => blow.Character == ada.Id);
        Strike(ada, Wisps, creature);
        ada.Await<Fall>();
        // The creature respawns after 8 seconds of the server's clock. At 20 ms for each reading,
        // these are 400 readings, so the test needn't wait that long.
        var respawned = ada.Await<Appear>(appear => appear.Character.Kind == 301).Character;
        Assert.Equal((60u, true), (respawned.Health, respawned.IsSpawning));
    }

    [Fact]
    public void A_defeated_player_cannot_move_but_can_be_revived_or_respawned()
    {
        // A hit of 500 defeats a player with 200 health at once, and with this range the creature
        // attacks without being struck first.
        Start(damage: 500, aggroRange: 12);
        using var ada = new TestClient(server);
        var start = ada.Enter("Ada").Self.Place;
        ada.Await<Fall>(fall => fall.Character == ada.Id);
        ada.Send(new Move { Place = start, Speed = 3 });
        // The server answers the refused move with a Stop that puts her back where she fell.
        ada.Await<Stop>(stop => stop.Character == ada.Id);

        // Her client sent this before it received the defeat.
        ada.Send(new Stop { Place = new Place { X = start.X + 2, Z = start.Z } });
        Assert.Equal(start, ada.Await<Stop>(stop => stop.Character == ada.Id).Place);

        // It was ahead of the server, and may report its position once.
        start.X += 1;
        // IsDown tells that her client knows of the defeat, unlike the Stop before. This report is
        // accepted with its place, but not with its gait, as Bob sees below.
        ada.Send(new Stop { Place = start, Gait = Gait.Riding, IsDown = true });
        ada.Send(new Stop { Place = new Place { X = start.X + 1, Z = start.Z }, IsDown = true });
        // The second report is refused, and the answer holds the place of the first one. The
        // object start was changed above, so it stands for that place, one metre from where she
        // fell.
        Assert.Equal(start, ada.Await<Stop>(stop => stop.Character == ada.Id).Place);

        using var bob = new TestClient(server);
        var fallen = bob.Enter("Bob").Near.Single(other => other.Name == "Ada");
        Assert.Equal((true, Gait.OnFoot), (fallen.IsDown, fallen.Gait));
        bob.Send(new Rise { Character = ada.Id });
        // Another player revives her with 80 health on the spot. Later she rises by herself, with
        // a Rise that names nobody, and has the full 200.
        Assert.Equal(80u, bob.Await<Rise>().Health);
        Assert.Equal(80u, ada.Await<Rise>().Health);

        // She still lies within the creature's range after being revived, so it defeats her a
        // second time.
        ada.Await<Fall>(fall => fall.Character == ada.Id);
        ada.Send(new Rise());
        Assert.Equal(200u, ada.Await<Rise>().Health);
    }

    /// <summary>With a high latency, a player has left the area on his own screen before the server knows it.</summary>
    [Fact]
    public void A_moving_player_is_only_hit_by_a_creature_if_he_is_in_the_area_of_its_skill_on_his_own_screen()
    {
        Start(damage: 10, aggroRange: 12);
        using var ada = new TestClient(server);
        ada.Enter("Ada");
        // Reports a round trip of 0.2 seconds, the high latency this test is about.
        ada.Send(new Ping { RoundTripTime = 0.2f });
        // Where she saw the hit, if her client reports it, and where she is afterwards.
        foreach (var (isSeenInside, isInsideAfterwards) in ((bool?, bool)[])[(true, false), (false, true), (null, true), (null, false)])
        {
            var inside = ada.Await<Use>().Place;
            ada.Send(new Move { Place = inside, Speed = 5 });
            var blow = ada.Await<Blow>();
            // While she moves, the hit isn't decided yet, so the first Blow hurts nobody. If she
            // turns out to have been inside, a second one with the damage follows.
            Assert.Empty(blow.Hurt);
            // The creature aims at her, so that this heading leads away from it.
            var outside = inside.Clone();
            (outside.X, outside.Z) = inside.Spot + (PlaceMath.DirectionFromYaw(inside.Yaw) * 3);
            if (isSeenInside is { } isInside) ada.Send(new HitSeen { Character = blow.Character, Place = isInside ? inside : outside });
            ada.Send(new Stop { Place = isInsideAfterwards ? inside : outside });
            // What she saw has priority over where she is later: (true, false) is a hit although
            // she has left, and (false, true) is none although she is inside. Without a report,
            // her position afterwards decides. The next Use ends the wait for a late hit.
            Assert.Equal(isSeenInside ?? isInsideAfterwards, ada.ReadUntil<Use>().OfType<Blow>().Any(static blow => blow.Hurt.Count > 0));
        }
    }

    [Fact]
    public void A_creature_does_not_hit_a_player_high_above_it()
    {
        Start(damage: 10, aggroRange: 12);
        using var ada = new TestClient(server);
        ada.Enter("Ada");
        foreach (float height in (float[])[1, 6])
        {
            // She takes the very place the skill is aimed at, so that the height alone decides: 1
            // is hit, 6 isn't.
            var place = ada.Await<Use>().Place;
            place.Y = height;
            ada.Send(new Stop { Place = place });
            Assert.Equal(height == 1, ada.Await<Blow>().Hurt.Count > 0);
        }
    }

    [Fact]
    public void A_revived_player_is_invulnerable_for_a_moment()
    {
        Start(damage: 500, aggroRange: 12);
        using var ada = new TestClient(server);
        ada.Enter("Ada");
        ada.Await<Fall>(fall => fall.Character == ada.Id);
        // Bob enters after the fall, so that the creature has no other player to attack first.
        using var bob = new TestClient(server);
        bob.Enter("Bob");
        bob.Send(new Rise { Character = ada.Id });
        ada.Await<Rise>();

        // She still stands near the creature, whose first hit causes no damage.
        Assert.Contains(ada.ReadUntil<Fall>(fall => fall.Character == ada.Id).OfType<Blow>(), static blow => blow.Hurt.Count == 0);
    }

    [Fact]
    public void Inventory_counts_follow_eating_dropping_taking_and_finding_items_and_survive_a_reconnection()
    {
        Start(damage: 50, aggroRange: 12);
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        bob.Enter("Bob");
        ada.Enter("Ada");
        Assert.Equal(new Thing { Item = Bread, Count = 3 }, Assert.Single(ada.Bag.Things));

        // Ada has three pieces. Laying down 0 is refused, 2 are laid down, and the last request
        // fails because just one is left. The first Drop that Bob receives therefore has a count
        // of 2.
        foreach (uint count in (uint[])[0, 2, 2]) ada.Send(new LayDown { Thing = new Thing { Item = Bread, Count = count } });
        var drop = bob.Await<Drop>();
        Assert.Equal((2u, ada.Id), (drop.Count, drop.LaidBy));
        bob.Send(new Take { Drop = drop.Drop_ });
        // His own three pieces and the two he took.
        Assert.Equal(5u, bob.Await<Bag>().Things.Single().Count);

        // Waits for a wound, so that the bread has something to heal.
        ada.Await<Blow>(blow => blow.Hurt.Any(hurt => hurt.Target == ada.Id && hurt.Health < 200));
        ada.Send(new UseThing { Item = Bread });
        // Two of the three pieces were laid down and the last one is eaten.
        Assert.Empty(ada.Await<Bag>().Things);

        // A player who reconnects keeps his inventory, even under another name if his own has been taken meanwhile.
        bob.Dispose();
        // The server has to know that Bob is gone before a newcomer enters with his name.
        ada.Await<Leave>(leave => leave.Character == bob.Id);
        using var other = new TestClient(server);
        other.Enter("Bob");
        // The name alone doesn't give access to the inventory: without the key, this Bob is a new
        // player with three pieces. The real one gets his five back by his key.
        Assert.Equal(3u, other.Bag.Things.Single().Count);
        using var again = new TestClient(server);
        again.Enter("Bobby", bob.Key);
        Assert.Equal(5u, again.Bag.Things.Single().Count);

        // A chest gives him an item, but only once.
        for (int i = 0; i < 2; i++) again.Send(new Find { Find_ = 1 });
        // Five pieces of bread and one item from the chest. A Find that gives nothing, like the
        // second, is answered with Held 0.
        Assert.Equal(6, again.Await<Bag>().Things.Sum(static thing => thing.Count));
        Assert.InRange(again.Await<Find>().Held, 1u, 4u);
        Assert.Equal(0u, again.Await<Find>().Held);
    }

    [Fact]
    public void Bread_heals_at_once_and_over_time_and_has_a_cooldown()
    {
        Start(damage: 50, aggroRange: 12);
        using var ada = new TestClient(server);
        ada.Enter("Ada");
        ada.Await<Blow>(blow => blow.Hurt.Any(hurt => hurt.Target == ada.Id && hurt.Health < 200));
        for (int i = 0; i < 2; i++) ada.Send(new UseThing { Item = Bread });
        // Healing is a Blow with a negative amount, and character 0 stands for no attacker. The
        // bread gives 30 at once and then 6 at a time.
        Assert.Equal(-30, ada.Await<Blow>(static blow => blow.Character == 0).Hurt.Single().Amount);
        // Two uses were sent, but one piece is gone: the cooldown also keeps the second piece from
        // being consumed.
        Assert.Equal(2u, ada.Await<Bag>().Things.Single().Count);
        Assert.Equal(-6, ada.Await<Blow>(static blow => blow.Character == 0).Hurt.Single().Amount);
    }

    [Fact]
    public void The_boss_of_the_vaults_appears_only_to_the_player_in_its_private_instance()
    {
        Start(damage: 1, aggroRange: 0);
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        ada.Enter("Ada");
        bob.Enter("Bob");
        var entrance = new Place { X = 500, Z = 500 };
        // Bob names no place for a keeper, so his own instance has no boss. He stands at the same
        // coordinates as Ada, so he would see hers if the two shared a world.
        bob.Send(new EnterVaults { Place = entrance, Refuge = entrance });
        bob.Await<WorldEntered>();
        ada.Send(new EnterVaults { Place = entrance, Keeper = new Place { X = 500, Z = 508 }, Refuge = entrance });
        ada.Await<Appear>(appear => appear.Character.Kind == 304);
        // Ada has already seen the boss here, so an Appear wrongly sent to Bob as well would come
        // before this answer.
        bob.Send(new Ping());
        Assert.DoesNotContain(bob.ReadUntil<Ping>().OfType<Appear>(), static appear => appear.Character.Kind == 304);
    }

    [Fact]
    public void A_respawn_after_a_defeat_by_the_boss_restores_the_health_of_the_boss_and_the_starting_items()
    {
        Start(damage: 1, aggroRange: 0);
        using var ada = new TestClient(server);
        ada.Enter("Ada");
        // The refuge is 40 metres from the entrance, so that the place of the respawn below tells
        // the two apart.
        ada.Send(new EnterVaults { Place = new Place { X = 500, Z = 500 }, Keeper = new Place { X = 500, Z = 508 }, Refuge = new Place { X = 460, Z = 500 } });
        var boss = ada.Await<Appear>(appear => appear.Character.Kind == 304).Character;
        ada.Send(new LayDown { Thing = new Thing { Item = Bread, Count = 3 } });
        Assert.Empty(ada.Await<Bag>().Things);
        Strike(ada, Moths, boss);
        Assert.Equal(boss.Health - 30, ada.Await<Blow>(blow => blow.Character == ada.Id).Hurt.Single().Health);
        ada.Await<Fall>();
        ada.Send(new Rise());
        Assert.Equal(460, ada.Await<Rise>().Place.X);
        // She had laid down all her bread, so the three pieces are the starting items given to her
        // again.
        Assert.Equal(3u, ada.Await<Bag>().Things.Single().Count);
        // The boss's restored health also arrives as a Blow without an attacker.
        Assert.Equal(boss.Health, ada.Await<Blow>(blow => blow.Character == 0 && blow.Hurt[0].Target == boss.Id).Hurt[0].Health);
    }

    [Fact]
    public void A_player_who_reconnects_in_the_vaults_returns_to_the_same_boss_and_its_loot()
    {
        // With 42 health, the boss survives Moths with 12 left, and the MillWheel after the first
        // return defeats it.
        Start(damage: 1, aggroRange: 0, bossHealth: 42);
        var place = new Place { X = 500, Z = 500 };
        using var ada = new TestClient(server);
        ada.Enter("Ada");
        ada.Send(new EnterVaults { Place = place, Keeper = new Place { X = 500, Z = 502 }, Refuge = place });
        var boss = ada.Await<Appear>(appear => appear.Character.Kind == 304).Character;
        Strike(ada, Moths, boss);
        Assert.Equal(12u, ada.Await<Blow>(blow => blow.Character == ada.Id).Hurt.Single().Health);

        using var again = Return(ada);
        var world = again.Await<WorldEntered>();
        // The ids have to be the same as before, and the health still 12: a new boss would have
        // another id or full health.
        Assert.Equal((ada.Id, boss.Id, 12u, false), (world.Self.Id, world.Near.Single().Id, world.Near.Single().Health, world.IsBossDefeated));
        Strike(again, MillWheel, boss);
        uint[] loot = [again.Await<Drop>().Drop_, again.Await<Drop>().Drop_];

        using var last = Return(again);
        Assert.True(last.Await<WorldEntered>().IsBossDefeated);
        // The same drops have to be there, but they may be announced in another order.
        Assert.Equal(loot.Order(), new[] { last.Await<Drop>().Drop_, last.Await<Drop>().Drop_ }.Order());

        // The player is away for longer than the boss's body and its loot would last.
        TestClient Return(TestClient lost)
        {
            var client = new TestClient(server);
            // The key identifies the player. The old client is disposed only at the end of the
            // test, so its connection is still open here and the new one has to replace it.
            client.Send(new Login { Name = "Ada", LastKey = lost.Key });
            client.Read<LoginResult>();
            clock.Advance(TimeSpan.FromSeconds(130));
            client.ReadNothing();
            // Names no keeper, so that the boss can't come from this request but has to be the one
            // the server has kept.
            client.Send(new EnterVaults { Place = place, Refuge = place });
            return client;
        }
    }

    [Fact]
    public void A_skill_hits_a_swarm_once_per_use_and_other_players_receive_the_surviving_members()
    {
        Start(damage: 1, aggroRange: 0);
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        ada.Enter("Ada");
        bob.Enter("Bob");
        var swarm = ada.Await<Swarm>();
        Assert.Equal(swarm, bob.Await<Swarm>());
        Assert.Equal(120, swarm.Living.Count);

        // A skill has to be used before it can hit, and each use can hit once.
        var blow = new SwarmBlow { Swarm = swarm.Swarm_, Skill = MillWheel, Members = { 3, 5, 500 } };
        // This first blow has no use before it and is ignored. The same blow after the use counts,
        // without member 500, which doesn't exist. The last one finds the use already spent, so
        // member 7 survives.
        ada.Send(blow);
        ada.Send(new Use { Skill = MillWheel });
        ada.Send(blow);
        ada.Send(new SwarmBlow { Swarm = swarm.Swarm_, Skill = MillWheel, Members = { 7 } });
        Assert.Equal(swarm.Living.Except([3u, 5u]), bob.Await<Swarm>().Living);
        // Messages of different connections have no fixed order. Ada's Ping makes sure that the
        // server has handled her last blow, and Bob's then collects whatever it sent him about it.
        ada.Send(new Ping());
        ada.ReadUntil<Ping>();
        bob.Send(new Ping());
        Assert.Empty(bob.ReadUntil<Ping>().OfType<Swarm>());
    }

    [Fact]
    public void Only_the_living_members_of_a_swarm_damage_a_player()
    {
        Start(damage: 1, aggroRange: 0);
        using var ada = new TestClient(server);
        ada.Enter("Ada");
        var swarm = ada.Await<Swarm>();
        ada.Send(new Use { Skill = MillWheel });
        ada.Send(new SwarmBlow { Swarm = swarm.Swarm_, Skill = MillWheel, Members = { 3 } });
        // Without a skill, the message reports bites that Ada received. Member 3 has just been
        // killed, so 8 and 9 count, with 2 damage each: 200 - 4 = 196.
        ada.Send(new SwarmBlow { Swarm = swarm.Swarm_, Members = { 3, 8, 9 } });
        Assert.Equal(196u, ada.Await<Blow>(blow => blow.Character == 0).Hurt.Single().Health);
    }

    [Fact]
    public void Damage_over_time_can_defeat_a_creature()
    {
        Start(damage: 1, aggroRange: 0);
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        var creature = Assert.Single(ada.Enter("Ada").Near);
        bob.Enter("Bob");
        Strike(ada, Moths, creature);
        ada.Await<Blow>(blow => blow.Character == ada.Id);
        // Moths has left 30 health. The lantern adds a lasting effect, announced as a Buff, and
        // the defeat it causes is credited to Ada, who threw it.
        Strike(ada, ThrownLantern, creature);
        Assert.Equal(creature.Id, bob.Await<Messages.Buff>().Character);
        Assert.Equal(new Fall { Character = creature.Id, By = ada.Id }, bob.Await<Fall>());
    }

    [Fact]
    public void A_healing_skill_revives_a_defeated_player()
    {
        Start(damage: 1, aggroRange: 0);
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        ada.Enter("Ada");
        bob.Enter("Bob");
        var swarm = bob.Await<Swarm>();

        // She is defeated by the bites of the swarm.
        ada.Send(new SwarmBlow { Swarm = swarm.Swarm_, Members = { swarm.Living } });
        // At 2 damage for each bite, the 120 members cause 240, more than her 200 health.
        ada.Await<Fall>(fall => fall.Character == ada.Id);
        bob.Send(new Use { Skill = SharedLight, Target = ada.Id });
        Assert.Equal(80u, ada.Await<Rise>().Health);
        // The skill first revives her with 80 health, as a Rise of another player would, and then
        // heals another 80.
        Assert.Equal(160u, ada.Await<Blow>(blow => blow.Character == bob.Id).Hurt.Single().Health);
    }

    [Fact]
    public void A_lantern_can_only_be_lit_within_reach_and_with_no_creature_near()
    {
        Start(damage: 1, aggroRange: 0);
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        var creature = Assert.Single(ada.Enter("Ada").Near);

        // One lantern is out of reach, the other too near to a creature.
        foreach (uint lantern in (uint[])[2, 1]) ada.Send(new Lit { Lights = { lantern } });
        Strike(ada, Moths, creature);
        ada.Await<Blow>(blow => blow.Character == ada.Id);
        Strike(ada, Wisps, creature);
        ada.Await<Fall>();
        // The same request was refused while the creature lived, about 3 metres from this lantern.
        ada.Send(new Lit { Lights = { 1 } });
        Assert.Equal([1u], ada.Await<Lit>().Lights);
        bob.Enter("Bob");
        // Bob is told on entering which lanterns burn. Lantern 2, about 150 metres away, isn't
        // among them although Ada tried to light it.
        Assert.Equal([1u], bob.Burning.Lights);
    }

    [Fact]
    public void Defeating_the_boss_of_the_vaults_ends_the_night_only_if_the_player_entered_them_through_their_open_door()
    {
        // Without creatures, nothing prevents the lantern from being lit. The boss has 12 health,
        // so that one hit of a skill defeats it.
        Start(damage: 1, aggroRange: 0, bossHealth: 12, spawnPoints: []);
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        ada.Enter("Ada");
        // A day length of 0 means that the clock stands still, as it does until the night is
        // ended.
        Assert.Equal(0, ada.Await<TimeOfDay>().DayLength);

        // The door opens when a lantern is lit.
        ada.Send(new Move { Place = new Place { X = 151, Z = 120 } });
        ada.Send(new Lit { Lights = { 1 } });
        ada.Await<Lit>();
        bob.Enter("Bob");

        // A player who hasn't entered the vaults by their door doesn't end the night, and can't use the prize wheel.
        BeatKeeper(MillWheel);
        // She has defeated the boss but didn't enter by the door, so the wheel gives nothing.
        ada.Send(new Find { Find_ = Wheel });
        Assert.Equal(0u, ada.Await<Find>().Held);
        ada.Send(new EnterWorld());
        var place = ada.Await<WorldEntered>().Self.Place;
        // The door is at x = 138. Leaving the world from 2 metres beside it counts as entering the
        // vaults by the door, which makes the wheel and the next victory count.
        place.X = 140;
        ada.Send(new Move { Place = place });
        ada.Send(new LeaveWorld());
        ada.Send(new Find { Find_ = Wheel });
        Assert.InRange(ada.Await<Find>().Held, 1u, 8u);
        // Checked before the second fight, because that one does end the night.
        bob.Send(new Ping());
        Assert.Empty(bob.ReadUntil<Ping>().OfType<Dawn>());
        // Each fight uses another skill, because the one used before may still be on cooldown.
        BeatKeeper(LiveWire);
        Assert.Equal("Ada", bob.Await<Dawn>().Name);
        Assert.True(bob.Await<TimeOfDay>().DayLength > 0);

        // She also wins if another player has ended the night before.
        BeatKeeper(ThrownLantern);
        Assert.Equal("Ada", ada.Await<Dawn>().Name);
        // The lantern lit at the start no longer burns.
        Assert.Empty(bob.Await<Lit>().Lights);
        // The swarm despawned by day, and respawns at dusk also for a player who has stayed near it.
        Assert.Equal(120, bob.Await<Swarm>().Living.Count);

        void BeatKeeper(uint skill)
        {
            // The boss stands 2 metres from the entrance, so that Ada can hit it without moving.
            ada.Send(new EnterVaults { Place = new Place { X = 500, Z = 500 }, Keeper = new Place { X = 500, Z = 502 }, Refuge = new Place { X = 460, Z = 500 } });
            var boss = ada.Await<Appear>(appear => appear.Character.Kind == 304).Character;
            Strike(ada, skill, boss);
            // The fall has to be that of the boss, as Ada could be defeated too.
            ada.Await<Fall>(fall => fall.Character == boss.Id);
        }
    }

    [Fact]
    public void Invalid_requests_of_a_player_are_not_broadcast()
    {
        Start(damage: 1, aggroRange: 0, spawnPoints: []);
        using var ada = new TestClient(server);
        using var bob = new TestClient(server);
        var place = ada.Enter("Ada").Self.Place;
        bob.Enter("Bob");
        var swarm = ada.Await<Swarm>();
        // The move itself is valid and is passed on. Just the unknown gait is replaced.
        ada.Send(new Move { Place = place, Gait = (Gait)99 });
        Assert.Equal(Gait.OnFoot, bob.Await<Move>().Gait);

        ada.Send(new Use { Skill = Moths });
        // Each of these breaks a rule: among them are a swarm hit without a use of the skill, a
        // lantern about 150 metres away, the revival of players who aren't down, a swarm's id in
        // place of a drop's, four pieces of bread when she has three, and texts of 1000
        // characters.
        IMessage[] claims =
        [
            new Use { Skill = Knell }, new Use { Skill = Wisps }, new SwarmBlow { Swarm = swarm.Swarm_, Skill = MillWheel, Members = { 1 } },
            new Lit { Lights = { 2 } }, new Find { Find_ = Wheel }, new Find { Find_ = Strongbox },
            new Rise(), new Rise { Character = bob.Id }, new Take { Drop = swarm.Swarm_ }, new LayDown { Thing = new Thing { Item = Bread, Count = 4 } }, new UseThing { Item = Bread },
            new Act { Action = new string('a', 1000) }, new Chat { Text = new string('a', 1000) }, new EnterWorld(),
        ];
        foreach (var claim in claims) ada.Send(claim);
        ada.Send(new Ping());
        // Ada herself does get an answer to a refused Find, with Held 0.
        Assert.All(ada.ReadUntil<Ping>().OfType<Find>(), static find => Assert.Equal(0u, find.Held));
        bob.Send(new Ping());
        // The last message is the Ping itself. Before it, Bob may have received nothing but the
        // one valid use, so a message of another type fails as well.
        Assert.Equal([Moths], bob.ReadUntil<Ping>().SkipLast(1).Select(static heard => Assert.IsType<Use>(heard).Skill));
        using var eve = new TestClient(server);
        // A player who enters later gets the stored state, which must not contain the invalid gait
        // either.
        Assert.Equal([("Ada", Gait.OnFoot), ("Bob", Gait.OnFoot)], eve.Enter("Eve").Near.Select(static other => (other.Name, other.Gait)).Order());
    }

    [Fact]
    public void A_returning_player_keeps_health_and_position()
    {
        Start(damage: 20, aggroRange: 12);
        using var ada = new TestClient(server);
        ada.Enter("Ada");
        uint left = ada.Await<Blow>(blow => blow.Hurt.Any(hurt => hurt.Target == ada.Id)).Hurt.Single().Health;
        ada.Send(new LeaveWorld());
        ada.Send(new EnterWorld { Entrance = EnterWorld.Types.Entrance.Back });
        var self = ada.Await<WorldEntered>().Self;
        // The creature may have hit her again before she left, so her health can be lower than the
        // noted value, but it must not be restored.
        Assert.Equal((ada.Id, true), (self.Id, self.Health <= left));

        // So does a player whose connection was lost, whether the server has noticed it or not.
        ada.Send(new Move { Place = new Place { X = self.Place.X + 20, Y = self.Place.Y, Z = self.Place.Z } });
        // The laid down bread shows below that she returns to the same surroundings, with the same
        // drop.
        ada.Send(new LayDown { Thing = new Thing { Item = Bread, Count = 1 } });
        uint bread = ada.Await<Drop>().Drop_;
        using var again = new TestClient(server);
        again.Send(new Login { Name = "Ada", LastKey = ada.Key });
        again.Send(new EnterWorld { Entrance = EnterWorld.Types.Entrance.Back });
        var back = again.Await<WorldEntered>().Self;
        Assert.Equal((ada.Id, self.Place.X + 20, true), (back.Id, back.Place.X, back.Health <= left));
        Assert.Equal(bread, again.Await<Drop>().Drop_);
    }

    /// <summary>Simulates a new player who stands still and uses the first four skills in turn.</summary>
    [Fact]
    public void A_new_player_wins_the_first_fight_without_moving()
    {
        // Moves the field to the green, where players spawn.
        var lantern = EveningConfig.Load().Lanterns.Single(static lantern => lantern.Name == "field").Spot;
        var config = CombatConfig.Load();
        // Shifts the spawn points so that the lantern of the field would be at (149, 120). A
        // creature that stands 5 metres east of it then spawns at (154, 120).
        var creatures = config.Creatures.ToDictionary(static kind => kind.Key, kind => kind.Value with { SpawnPoints = [.. kind.Value.SpawnPoints.Select(home => (float[])[home[0] - lantern.X + 149, home[1] - lantern.Y + 120])] });
        // Start isn't used here, because it changes the creatures, and this test is about the
        // strength they have in the configuration. The message limit is raised because a turn
        // sends 21 messages without a pause.
        server = new Server(
            new Options { Port = 0, Data = folder, Clock = new Rounds() }, config with { Creatures = creatures, Swarms = [] }, EveningConfig.Load(), Limits.Load() with { MessagesPerSecond = 10000 });
        using var ada = new TestClient(server);
        var world = ada.Enter("Ada");
        var opponents = world.Near.ToDictionary(static opponent => opponent.Id, static opponent => opponent.Place);
        int fallen = 0;
        uint health = world.Self.Health;
        // Ends when the player hasn't been hit for a while.
        for (int turn = 0, quiet = 0; quiet < 30; turn++, quiet++)
        {
            // Ada doesn't move, so her first place remains valid for the distances. At least one
            // opponent has to be left, as MinBy throws if there is none.
            var (opponent, place) = opponents.MinBy(opponent => opponent.Value.DistanceTo(world.Self.Place));
            ada.Send(new Use { Skill = ((uint[])[MillWheel, Moths, LiveWire, ThrownLantern])[turn % 4], Target = opponent, Place = place });
            // Each Ping waits for its answer, which gives the server time to run between two uses
            // and collects the news in the order of arrival.
            for (int i = 0; i < 20; i++)
            {
                ada.Send(new Ping());
                foreach (var news in ada.ReadUntil<Ping>())
                {
                    Hear(news);
                    // Healing has a negative amount and is left out, so health is the value after
                    // her last wound. A wound also restarts the count of quiet turns.
                    if ((news as Blow)?.Hurt.FirstOrDefault(hurt => hurt.Target == ada.Id && hurt.Amount > 0) is { } wound) (health, quiet) = (wound.Health, 0);
                }
            }
        }

        // The lower bound proves that there was a fight, the upper one that standing still doesn't
        // draw in too many creatures.
        Assert.InRange(fallen, 2, 7);
        Assert.InRange(health, 120u, 200u);

        void Hear(IMessage news)
        {
            // Follows the creatures, because the next use is aimed at the place of the nearest
            // one. A fallen one is removed, so that it isn't chosen again.
            if (news is Move move) opponents[move.Character] = move.Place;
            if (news is Stop stop) opponents[stop.Character] = stop.Place;
            if (news is not Fall fall) return;
            Assert.NotEqual(ada.Id, fall.Character);
            opponents.Remove(fall.Character);
            fallen++;
        }
    }

    [Fact]
    public void Attacking_creatures_keep_a_distance_from_each_other()
    {
        // The four creatures start in a row 0.4 metres apart, closer than the test allows at the
        // end, so they have to spread out. With a damage of 0, Ada survives all 60 blows.
        Start(damage: 0, aggroRange: 30, spawnPoints: [[154, 120], [154.4f, 120], [154.8f, 120], [155.2f, 120]]);
        using var ada = new TestClient(server);
        var places = ada.Enter("Ada").Near.ToDictionary(static creature => creature.Id, static creature => creature.Place);
        Assert.Equal(4, places.Count);
        for (int blows = 0; blows < 60; blows++)
            foreach (var news in ada.ReadUntil<Blow>())
                if (news is Move move) places[move.Character] = move.Place;
                else if (news is Stop stop) places[stop.Character] = stop.Place;
        // Compares each pair by the last places reported. The upper bound keeps them from passing
        // by simply scattering.
        Assert.All(places, one => Assert.All(places.Where(other => other.Key != one.Key), other => Assert.InRange(Vector2.Distance(one.Value.Spot, other.Value.Spot), 1.2f, 5)));
    }

    [Fact]
    public void A_creature_attacks_despite_an_obstacle_next_to_its_target()
    {
        const int Side = 256;
        float[] heights = new float[Side * Side];
        // The terrain is stored in rows of x, one for each z, and NaN marks a spot that can't be
        // walked on. This one is x = 151, z = 120, at index 120 * 256 + 151 = 30871.
        heights[(120 * Side) + 151] = float.NaN;
        string land = Path.Combine(folder, "land");
        // The file consists of the bare floats without a header: 65536 values of 4 bytes.
        File.WriteAllBytes(land, MemoryMarshal.AsBytes(heights.AsSpan()));
        Start(damage: 8, aggroRange: 10, land: land);
        using var ada = new TestClient(server);
        var creature = Assert.Single(ada.Enter("Ada").Near);
        // Puts the obstacle on the straight line between Ada and the creature, which spawns at x =
        // 154 with the same z.
        ada.Send(new Move { Place = new Place { X = 149, Z = 120 } });
        Assert.Equal(creature.Id, ada.Await<Blow>(static blow => blow.Hurt.Any(static hurt => hurt.Amount == 8)).Character);
    }

    /// <summary>
    /// The place is the one in the given Character, so it may be out of date if the target has
    /// moved since that message.
    /// </summary>
    private static void Strike(TestClient player, uint skill, Character target) => player.Send(new Use { Skill = skill, Target = target.Id, Place = target.Place });

    /// <summary>Starts a server with a small world: one creature by default, and a swarm, a chest and a lantern near the green.</summary>
    /// <param name="damage">The damage of the creature's only skill.</param>
    /// <param name="aggroRange">The distance at which the creature attacks, in metres; 0: only when attacked.</param>
    /// <param name="bossHealth">The health of the boss.</param>
    /// <param name="spawnPoints">The x and z of each creature; by default, one near the green.</param>
    /// <param name="land">The file with the walkable terrain; empty for level ground.</param>
    private void Start(int damage, float aggroRange, int bossHealth = 700, float[][]? spawnPoints = null, string land = "")
    {
        // The loaded configuration is the basis, and records and dictionaries are copied before
        // they are changed. What isn't replaced below, such as the players' skills and items,
        // keeps its real values, and the tests expect these numbers.
        var original = CombatConfig.Load();
        var claw = original.Skills["claw"] with { Damage = damage, Range = 3 };
        // It has one skill, whose damage the test chooses, and one kind of loot, so that a defeat
        // leaves a single drop.
        var creature = original.Creatures["creeper"] with { AggroRange = aggroRange, RespawnSeconds = 8, Skills = ["claw"], Loot = new() { ["amber"] = 1 }, SpawnPoints = spawnPoints ?? [[154, 120]] };
        var config = original with
        {
            Skills = new(original.Skills) { ["claw"] = claw },
            Creatures = new() { ["creeper"] = creature, ["keeper"] = original.Creatures["keeper"] with { Health = bossHealth } },
            Chests = new(original.Chests) { ["chest"] = original.Chests["chest"] with { At = [149, 122] } },
            Swarms = new() { ["mites"] = original.Swarms["mites"] with { Center = [150, 125] } },
        };
        // Each phase has the hour at which it ends and its duration in seconds. The second lasts 0
        // and holds the clock at 20 until the night is ended. Then it takes 4 seconds to hour 30,
        // and another 4 to hour 41, which is 17 o'clock of the next day.
        var evening = EveningConfig.Load() with
        {
            Phases = [new(20, 1), new(20, 0), new(30, 4), new(41, 4)],
            LanternsToOpen = 1,
            Door = [138, 120],
            Lanterns = [new(1, "near", [151, 121], 0), new(2, "far", [300, 120], 0)],
        };
        server = new Server(new Options { Port = 0, Data = folder, Clock = clock, Land = land }, config, evening, Limits.Load());
    }

    /// <summary>A clock that advances by 20 ms with each update of the server.</summary>
    private sealed class Rounds : TimeProvider
    {
        /// <summary>
        /// The time in ticks of 100 ns, the unit that both methods below add to.
        /// </summary>
        private long ticks;

        /// <summary>
        /// Has to match the unit of the timestamps, or elapsed times would be computed wrongly.
        /// </summary>
        public override long TimestampFrequency => TimeSpan.TicksPerSecond;

        /// <summary>
        /// Reading the time is what moves it, so 50 readings make a second however fast they follow
        /// each other. The date isn't simulated, as GetUtcNow isn't overridden.
        /// </summary>
        public override long GetTimestamp() => ticks += TimeSpan.TicksPerMillisecond * 20;

        public void Advance(TimeSpan time) => ticks += time.Ticks;
    }
}
