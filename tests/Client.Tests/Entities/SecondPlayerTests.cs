/*
 * Plays the packed sample game with a simulated server and checks that a second player, fed only
 * with the hero's relayed messages, shows what the hero does. The constructor brings the game
 * through login into the world and then runs the Relay script, which replaces the sending function
 * and queues each message for 0.06 s of game time. Tests act through key input or the script's
 * global functions, advance the game with Run, and compare both entities by position and Pose.
 * Nothing is delivered unless frames run, since the queue is emptied at the end of a frame.
 */
using System.Globalization;
using Engine.Graphics;
using Engine.Input;
using KX;
using KX.Entites;

namespace Client.Tests.Entities;

/// <summary>The hero in the valley of the sample game, and a second player who copies it, driven by the hero's own messages.</summary>
[Collection(typeof(PackedGames))]
public sealed class SecondPlayerTests : IDisposable
{
    /// <summary>
    /// Lua that simulates the server. It sends the messages of the hero (id 1) back as those of a second player (id 2). Each way takes 60 ms.
    /// </summary>
    private const string Relay = """
        local pb, unsafe, server = require 'pb', require 'pb.unsafe', require 'net.server'
        actor, hero, wardrobe, wings = require 'game.actor', require 'game.hero', require 'game.wardrobe', require 'game.wings'
        local clock, latency, queue, ids = Time, 0.06, {}, {}
        for id, words in ipairs(pb.enum 'game.MessageId') do ids[words:lower():gsub('%f[%a]%l', string.upper):gsub('_', '')] = id end

        -- The game runs faster than real time, and its messages are tables.
        Time = setmetatable({}, { __index = function(_, key) return clock[key == 'RealTime' and 'GameTime' or key] end })
        local function copy(name, message) return pb.decode('game.' .. name, pb.encode('game.' .. name, message)) end
        unsafe.decode = function(_, message) return message end
        server.isReceiving = true

        local function later(action) queue[#queue + 1] = { clock.GameTime + latency, action } end
        -- As in the game, messages are handled at the end of a frame.
        OnLateFrame:Add(function() while queue[1] and queue[1][1] <= clock.GameTime do table.remove(queue, 1)[2]() end end)
        function tell(name, message)
          message = copy(name, message)
          later(function() server.deliver(nil, message, 0, ids[name]) end)
        end
        local function relay(name, message)
          message.character = 2
          tell(name, message)
        end
        local function tellBoth(name, message)
          message.character = 1
          tell(name, message)
          relay(name, message)
        end

        -- What the server knows of the player, and whether it accepts a report of where he was defeated.
        local known = { name = 'Ada', place = { x = 152, y = 2, z = 118, yaw = 0 }, health = 200, most_health = 200, wears = wardrobe.own(), gait = 0, is_down = false }
        local mayReport = false
        local function character(id)
          known.id = id
          return copy('Character', known)
        end

        local receive = { Act = relay, Use = relay, Wear = relay }
        function receive.Move(name, message)
          if known.is_down and not (message.is_down and mayReport) then return tell('Stop', { character = 1, place = known.place }) end
          if known.is_down then message.gait, mayReport = 0, false end
          known.place, known.gait = message.place, message.gait
          relay(name, message)
        end
        function receive.Stop(...) receive.Move(...) end
        function server.send(name, message)
          if not receive[name] then return end
          message = copy(name, message or {})
          later(function() receive[name](name, message) end)
        end

        function defeat()
          if known.is_down then return end
          known.is_down, known.gait, mayReport = true, 0, true
          tellBoth('Fall', {})
        end
        function revive(place)
          if not known.is_down then return end
          known.is_down, known.place = false, place or known.place
          tellBoth('Rise', { place = known.place, health = 80 })
        end
        function put(x, z)
          known.place = { x = x, y = hero.body.entity:GetMapHeight(x, 5, z), z = z, yaw = 90 }
          tellBoth('Stop', { place = known.place })
        end
        function change(weapon)
          known.wears = { 400 + weapon }
          wardrobe.dress(hero.body, known.wears)
          server.send('Wear', { wears = known.wears })
        end
        function appear()
          tell('Leave', { character = 2 })
          tell('Appear', { character = character(2) })
        end
        tell('WorldEntered', { self = character(1), near = { character(2) }, time = { hour = 18 } })
        """;

    /// <summary>
    /// Act draws an index below 4 for the directions and below 6 for the skills, so the lengths
    /// must match those numbers.
    /// </summary>
    private static readonly Key[] directions = [Key.W, Key.A, Key.S, Key.D], skills = [Key.Digit1, Key.Digit2, Key.Digit3, Key.Digit4, Key.Digit5, Key.Digit6];

    /// <summary>
    /// Field initializers run before the constructor's body, so the temporary game exists before
    /// the package is put to use.
    /// </summary>
    private readonly TemporaryGame game = new(hasManagerObject: false);
    /// <summary>
    /// Length of a frame in seconds for Run and Tap. The random test changes it with each seed.
    /// </summary>
    private float frame = 0.02f;

    public SecondPlayerTests(PackedGame packed)
    {
        packed.Use();
        GraphicsDevice.SetScreenSize(1334, 750);
        new GameObject("start").AddComponent<GlobalGenerator>();
        // Each scene must be loaded and ready before the next step: the world is opened from the
        // login scene, and the script needs the world's hero.
        Assert.True(TemporaryGame.RunUntil(static () => Scenes.Get("login") is { IsLoaded: true } && PackedGame.IsSceneReady()));
        PackedGame.Open("world");
        Assert.True(TemporaryGame.RunUntil(static () => Scenes.Get("world") is { IsLoaded: true } && PackedGame.IsSceneReady()));
        // Comes last because it ends by announcing the hero and his copy as characters 1 and 2.
        // Its messages are encoded and decoded once, so that receivers get separate tables with
        // only the fields of the protocol. After a defeat, its server accepts a single report of
        // where the hero came to lie; it answers other moves with a Stop at the place it knows.
        Ask(Relay);
    }

    public void Dispose() => game.Dispose();

    /// <summary>
    /// Compares the hero with its copy on other clients, after random inputs and some rest. Repeats this for a client that has just received the
    /// player.
    /// </summary>
    [Fact]
    public void Other_clients_show_a_player_at_the_same_position_in_the_same_animation()
    {
        // Collected rather than asserted at once, so that one run lists the deviations of all
        // seeds with the actions that led to them.
        var faults = new List<string>();
        // The seeds share one running game. Weapon, mount and health carry over from one to the
        // next, so a failure at seed 12 may not appear when that seed runs alone.
        for (int seed = 1; seed <= 40; seed++)
        {
            var random = new Random(seed);
            // Odd seeds run at 20 frames per second, even ones at 50.
            frame = seed % 2 == 0 ? 0.02f : 0.05f;
            // Beside the horse, at the lake, in the hamlet, below the tower.
            Ask(random.Next(4) switch { 0 => "put(158, 106)", 1 => "put(125, 118)", 2 => "put(152, 118)", _ => "put(100, 190)" });
            Run(0.5f);
            string log = "";
            for (int i = 0; i < 12; i++) log += Act(random) + " ";
            // Toggle may have left directions held. They are released and the wings folded so that
            // both players can come to rest before the comparison.
            foreach (var key in directions) InputFeed.Release(key);
            Ask("wings.fold()");
            Run(4);
            Compare("");
            // The copy leaves and appears again, built from what the server knows instead of from
            // the messages that led there.
            Ask("appear()");
            Run(2);
            Compare("as a late arrival ");
            // Does nothing unless the hero is down, so in the other cases this comparison repeats
            // the previous one.
            Ask("revive()");
            Run(2);
            Compare("after a revive ");

            void Compare(string when)
            {
                // Looked up anew each time, because appear() replaces the second player.
                var (self, other) = (Find(1), Find(2));
                float distance = Vector3.Distance(self.GetClientPos(), other.GetClientPos());
                if (distance > 0.2f || Pose(self) != Pose(other)) faults.Add($"{seed}: {when}{distance} m apart, {Pose(self)} and {Pose(other)} after {log}");
            }
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>Compares the copy with the hero of a moment before, in each frame: the messages take 0.12 s, the interpolation 0.25 s.</summary>
    /// <param name="input">Keys to press (+) and release (-), seconds to wait, and "pitch" to look down.</param>
    [Theory]
    [InlineData(152, 118, 90, "+W 0.8 -W 1")]
    [InlineData(119.5f, 127.3f, 265, "+W 1.2 -W 1.5")]
    [InlineData(119.5f, 127.3f, 265, "+W 0.3 +Space -Space 1.2 -W 1")]
    [InlineData(152, 118, 90, "+Space -Space 0.35 +Space -Space 0.9 pitch 0.7")]
    [InlineData(119.5f, 127.3f, 265, "+Space -Space 0.35 +Space -Space 5")]
    public void Other_clients_show_a_movement_with_a_constant_delay(float x, float z, float yaw, string input)
    {
        Ask($"put({x}, {z})");
        Run(0.5f);
        // Points the camera along the yaw and turns the hero to a spot 9 m away in that direction.
        // For x = 152, z = 118 and a yaw of 90, the spot is at x = 161, z = 118.
        Ask($"hero.body.entity:SetCameraPosition({{ y = {yaw}, x = 10 }}, true) hero.body.entity:FaceToTarget {{ {x} + 9 * math.sin(math.rad({yaw})), 0, {z} + 9 * math.cos(math.rad({yaw})) }}");
        Run(1);
        // In frames of 0.02 s. A change of the pose is shown up to 0.1 s too early or too late.
        const int Delay = 20, Tolerance = 5;
        // The delays in the summary add up to 0.37 s, or 18.5 frames, which Delay rounds up to 20.
        var (self, other) = (Find(1), Find(2));
        // The hero's state after each frame, with the frame's number as the index.
        var shown = new List<(Vector3 Place, string Pose)>();
        var faults = new List<string>();
        foreach (string step in input.Split(' '))
        {
            if (step[0] == '+') InputFeed.Press(Enum.Parse<Key>(step[1..]));
            else if (step[0] == '-') InputFeed.Release(Enum.Parse<Key>(step[1..]));
            else if (step == "pitch") Ask("hero.body.entity:SetCameraPosition({ x = 45 }, false)");
            // Steps that are not a number last one frame. So "+Space -Space" holds the key for a
            // frame, long enough for the game to notice it.
            float seconds = float.TryParse(step, CultureInfo.InvariantCulture, out float wait) ? wait : frame;
            for (float time = 0; time < seconds; time += frame)
            {
                GameLoop.RunFrame(frame);
                shown.Add((self.GetClientPos(), Pose(self)));
                int then = shown.Count - 1 - Delay;
                // The first comparison takes place in frame 26, when the window below no longer
                // begins before the start of the list.
                if (then < Tolerance) continue;
                var (place, pose) = (other.GetClientPos(), Pose(other));
                // The window has ten frames: for then = 30, those from 25 to 34. Pose and place
                // must match in the same one, so a right pose at a wrong place still counts as a
                // fault.
                if (!shown.GetRange(then - Tolerance, 2 * Tolerance).Exists(moment => moment.Pose == pose && Vector3.Distance(moment.Place, place) < 0.4f))
                    faults.Add($"{then * frame:0.00} s: {pose} at {place} instead of {shown[then].Pose} at {shown[then].Place}");
            }
        }

        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    [Theory]
    [InlineData("defeat()", 0.1f)]
    [InlineData("require('game.riding').dismount()", 1)]
    public void The_horse_of_a_player_who_leaves_it_at_a_gallop_stands_at_the_same_position_on_other_clients(string end, float tolerance)
    {
        // Places the hero beside the horse, within reach of the F key.
        Ask("put(157, 106)");
        Run(0.5f);
        Tap(Key.F);
        Run(1);
        Ask("hero.body.entity:SetCameraPosition({ y = 0 }, true)");
        InputFeed.Press(Key.W);
        Run(1.5f);
        // Makes sure that the copy rides and the hero has reached full gallop; otherwise the
        // comparison at the end would prove nothing.
        Assert.Equal("RIDING 9.0", Ask("return actor.all[2].gait .. ' ' .. hero.body.speed"));
        Ask(end);
        // W is still held for a moment, so that he leaves the horse in full motion.
        Run(0.1f);
        InputFeed.Release(Key.W);
        Run(1);
        // A number from Lua arrives as a boxed double and has to be unboxed as one before it can
        // become a float.
        Assert.InRange((float)(double)Ask("return Vector3.Distance(actor.all[-20].entity:GetClientPos(), actor.all[2].horse.entity:GetClientPos())")!, 0, tolerance);
    }

    /// <summary>He has landed on a roof, while his position on the other client was still beside it.</summary>
    [Fact]
    public void A_defeated_player_who_still_falls_on_another_client_ends_at_his_reported_position()
    {
        // He appears in the air at y = 8, and the defeat reaches him while he is up there.
        Ask("tell('Appear', { character = { id = 3, name = 'Bob', place = { x = 153, y = 8, z = 121 }, health = 200, most_health = 200 } })");
        Run(1);
        Ask("tell('Fall', { character = 3 })");
        Run(0.2f);
        // The report differs from his own fall in height and in z. He must end at its y = 5, not
        // on the ground below.
        Ask("tell('Stop', { character = 3, place = { x = 153, y = 5, z = 123 }, is_down = true })");
        Run(3);
        Assert.Equal(5, Find(3).GetClientPos().Y, 0.01f);
    }

    /// <summary>The creature's stomp shows a warning on the ground, and a shock wave when it hits after 1.1 seconds.</summary>
    /// <param name="after">Seconds from the start of the stomp to the defeat.</param>
    /// <param name="strikes">Whether the skill hits before the defeat, so that its effects stay.</param>
    [Theory]
    [InlineData(0.5f, false)]
    [InlineData(1.3f, true)]
    public void A_defeat_removes_the_visual_effects_of_a_skill_that_has_not_hit_yet(float after, bool strikes)
    {
        Ask("""
            tell('Appear', { character = { id = 3, kind = 303, place = { x = 150, y = 2, z = 122 }, health = 9, most_health = 9 } })
            tell('Use', { character = 3, skill = 104, place = { x = 150, y = 2, z = 122 } })
            """);
        // The message takes 0.06 s of this time. After 0.5 s the stomp has run for 0.44 s, short
        // of its hit at 1.1 s; after 1.3 s it has run for 1.24 s.
        Run(after);
        // Fetched before the defeat, so that the check does not depend on how the actor is listed
        // afterwards.
        var effects = ((CombatEntity)Ask("return actor.all[3].entity")!).effectView!;
        Ask("tell('Fall', { character = 3 })");
        Run(0.1f);
        // A remaining duration above zero means that effects are still shown.
        Assert.Equal(strikes, effects.GetShowEffectMaxDurationTime() > 0);
    }

    /// <summary>Performs a random action, waits for a moment, and returns a description of the action.</summary>
    private string Act(Random random)
    {
        // The arms are tried in order, so "< 7" is left with 5 and 6. A new arm, or another draw
        // from the generator, changes what all seeds do. The upper limit of Next is exclusive:
        // change() gets 1 or 2.
        string what = random.Next(12) switch
        {
            < 3 => Toggle(directions[random.Next(4)]),
            3 => Tap(Key.Space),
            4 => Tap(Key.Space, 0.35f) + Tap(Key.Space),
            < 7 => Tap(skills[random.Next(6)]),
            7 => Tap(Key.F),
            8 => Tell("defeat()"),
            9 => Tell("revive()"),
            10 => Tell("revive { x = 152, y = 2.2, z = 118, yaw = 0 }"),
            _ => Tell($"change({random.Next(1, 3)})"),
        };
        // Up to 1.2 s, often too short for an action to end, so that the next one interrupts it.
        Run(random.NextSingle() * 1.2f);
        return what;
    }

    /// <summary>
    /// A pressed direction stays held during the following actions, until it is drawn again or the
    /// test releases it.
    /// </summary>
    private static string Toggle(Key key)
    {
        bool isHeld = Keyboard.IsHeld(key);
        if (isHeld) InputFeed.Release(key);
        else InputFeed.Press(key);
        return isHeld ? $"-{key}" : $"+{key}";
    }

    /// <summary>
    /// The key is held for one frame, so that the game sees it pressed. With zero seconds, no frame
    /// runs after the release.
    /// </summary>
    private string Tap(Key key, float seconds = 0)
    {
        InputFeed.Press(key);
        Run(frame);
        InputFeed.Release(key);
        Run(seconds);
        return $"{key}";
    }

    /// <summary>
    /// Returns the script itself, for the log of actions.
    /// </summary>
    private static string Tell(string script)
    {
        Ask(script);
        return script;
    }

    /// <summary>
    /// Runs whole frames until the time is reached: none for zero, and at least one for any
    /// positive time.
    /// </summary>
    private void Run(float seconds)
    {
        for (float time = 0; time < seconds; time += frame) GameLoop.RunFrame(frame);
    }

    private static EntityPlayer Find(int id) => (EntityPlayer)Ask($"return actor.all[{id}].entity")!;

    /// <summary>Returns the animation states of a player on the layers for the ground, mounts and wings.</summary>
    private static string Pose(EntityPlayer player)
    {
        // A player who has just appeared may not have an animator yet.
        Assert.True(TemporaryGame.RunUntil(() => player.animator));
        string[] states = [.. new[] { "Base", "MountLayer", "FlyLayer" }.Select(layer => player.animator!.GetState(player.animator.GetLayerIndex(layer)).Name)];
        // Idle variations play at random times.
        if (states[0] is "idle_p" or "idle_b" or "peer" or "stretch" or "born") states[0] = "stands";
        // Diving is a flag of the player and not part of the state names, so it is added for the
        // comparison.
        return string.Join(' ', states) + (player.isFlyBoost ? " dives" : "");
    }

    /// <summary>
    /// Returns the first result of the script, or null if it returns nothing: the pattern matches
    /// neither null nor an empty array.
    /// </summary>
    private static object? Ask(string script) => AppFacade.luaManager.DoString(script) is [var first, ..] ? first : null;
}
