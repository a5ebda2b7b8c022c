/*
 * Plays the hero in a packed sample game with fixed scenarios and with random input, and checks
 * that movement, animation and the position sent to the server agree. The constructor loads the
 * login and world scenes with a changed network script, then brings the hero in by a simulated
 * server message. Tests act through InputFeed and through Lua sent by Ask, and time passes only
 * when they run frames. The random tests draw their choices from a seeded generator and log them,
 * so that a failure message tells how to repeat the run.
 */
using Engine.Graphics;
using Engine.Input;
using Engine.Physics;
using KX;
using KX.Entites;
using KX.Game;

namespace Client.Tests.Hero;

/// <summary>The hero in the valley of the sample game. The test takes the place of the player and of the server.</summary>
[Collection(typeof(PackedGames))]
public sealed class RandomPlayTests : IDisposable
{
    /// <summary>Lua, added to the network script: simulates messages of the server, and records the hero's position that the server knows.</summary>
    private const string Server = """
        function server.tell(name, news)
          server.place = news.place or news.self and news.self.place or server.place
          events[name]:Run(pb.decode("game." .. name, pb.encode("game." .. name, news)))
        end
        local send = server.send
        function server.send(name, message)
          if name == "Move" or name == "Stop" then server.place, server.speed = message.place, message.speed or 0 end
          if name == "Use" then server.target = message.target end
          if name == "Take" then server.taken = message.drop end
          send(name, message)
        end
        return server
        """;

    /// <summary>
    /// Defines global Lua functions, which later calls of Ask can name. The functions fall and rise
    /// do nothing if the hero is already in the wanted state, and lift does nothing while he is
    /// down, flying, jumping or being moved by an interpolation. This lets a random test call them
    /// at any moment.
    /// </summary>
    private const string Events = """
        server, hero = require 'net.server', require 'game.hero'
        function at(x, z, yaw) return { x = x, y = 2, z = z, yaw = yaw or 90 } end
        function enter() server.tell('WorldEntered', { self = { id = 1, health = 200, most_health = 200, is_down = hero.body.isDown, place = at(152, 118) }, time = { hour = 19 } }) end
        function put(x, z, yaw) server.tell('Stop', { character = 1, place = at(x, z, yaw) }) end
        function hit() server.tell('Blow', { hurt = { { target = 1, amount = 5, health = 150 } } }) end
        function fall() if not hero.body.isDown then server.tell('Fall', { character = 1 }) end end
        function rise() if hero.body.isDown then server.tell('Rise', { character = 1, health = 80, place = server.place }) end end
        function dress(part) require('game.wardrobe').dress(hero.body, { part }) end
        function lift()
          local entity = hero.body.entity
          if hero.body.isDown or entity.isFly or entity:IsJumping() or require('game.interpolation').isOn(hero.body) then return end
          entity.positionAgent.Position = entity.positionAgent.Position + Vector3(0, 12, 0)
          entity:CheckInitState()
        end
        """;

    /// <summary>
    /// Random tests toggle these keys, so they can stay held over several steps and combine.
    /// </summary>
    private static readonly Key[] walking = [Key.W, Key.A, Key.S, Key.D];
    /// <summary>
    /// These keys are pressed for a single frame.
    /// </summary>
    private static readonly Key[] acting = [Key.Space, Key.Digit1, Key.Digit2, Key.Digit3, Key.Digit4, Key.Digit5, Key.Digit6, Key.F, Key.B];

    /// <summary>
    /// Lua calls that simulate events. For example, they move the hero into the lake or beside the horse, hit, defeat, revive, dress or drop the
    /// hero.
    /// </summary>
    private static readonly string[] events =
        ["put(160, 112)", "put(163, 150)", "put(112, 127)", "put(158, 106)", "enter()", "hit()", "fall()", "fall()", "rise()", "rise()", "dress(111)", "dress(112)", "lift()", "lift()"];

    private readonly TemporaryGame game = new(hasManagerObject: false);
    private readonly EntityMainPlayer hero;

    public RandomPlayTests(PackedGame packed)
    {
        // Makes a script measure intervals in game time: the test runs faster than real time.
        (string, string) InGameTime(string script) => (script, packed.ReadScript(script).Replace("Time.RealTime", "Time.GameTime"));
        // The changed scripts are installed before the start object exists, so that the game loads
        // them from the beginning. The inserted text ends with its own return server, so the
        // module still returns its table, now with the wrapped send function.
        packed.Use(("net/server.lua", packed.ReadScript("net/server.lua").Replace("return server", Server)), InGameTime("game/hero.lua"), InGameTime("game/interactions.lua"));
        GraphicsDevice.SetScreenSize(1334, 750);
        new GameObject("start").AddComponent<GlobalGenerator>();
        Assert.True(TemporaryGame.RunUntil(static () => Scenes.Get("login") is { IsLoaded: true } && PackedGame.IsSceneReady()));
        PackedGame.Open("world");
        Assert.True(TemporaryGame.RunUntil(static () => Scenes.Get("world") is { IsLoaded: true } && PackedGame.IsSceneReady()));
        // Defines the helper functions and calls enter in the same script. The player is read
        // after it, because the message brings him into the world.
        Ask($"{Events} enter()");
        hero = EntityMainPlayer.p!;
        // The model loads over several frames, and the checks need its animator.
        Assert.True(TemporaryGame.RunUntil(() => HasBody));
        Run(1);
    }

    public void Dispose()
    {
        // Keys that a failed test left pressed are released before the game goes.
        foreach (var key in walking) InputFeed.Release(key);
        game.Dispose();
    }

    [Fact]
    public void The_run_animation_stops_before_a_closed_door()
    {
        Ask("put(142.8, 136.2, 0)");
        InputFeed.Press(Key.W);
        Run(0.5f);
        // The stick is still pushed towards the door, but the hero must not play the run
        // animation.
        Assert.Equal((true, false), (hero.StickMoving(), hero.getIsRunning()));
    }

    [Fact]
    public void Wings_opened_during_a_jump_on_horseback_keep_the_heros_position()
    {
        Ask("put(158, 106)");
        Run(0.5f);
        // At this place the key mounts the horse, which the check of the gait confirms two seconds
        // later.
        InputFeed.Press(Key.F);
        Run(0.1f);
        InputFeed.Release(Key.F);
        Run(2);
        Assert.Equal("RIDING", Ask("return hero.body.gait"));
        Ask("hero.jump()");
        Run(0.3f);
        var place = hero.GetClientPos();
        // The second jump comes while the first is still in the air and opens the wings. No frame
        // runs between the two readings of the position, so they must be exactly equal.
        Ask("hero.jump()");
        Assert.Equal("FLYING", Ask("return hero.body.gait"));
        Assert.Equal(place, hero.GetClientPos());
    }

    /// <summary>
    /// The number is the least distance to the horse after the interruption. A skill allows any
    /// distance, a defeat needs 0.9 m.
    /// </summary>
    [Theory]
    [InlineData("require('game.fight').use 'shared_light'", 0)]
    [InlineData("fall()", 0.9f)]
    public void A_skill_or_a_defeat_cancels_mounting(string interruption, float leastDistance)
    {
        Ask("put(157, 107)");
        Run(0.5f);
        InputFeed.Press(Key.F);
        Run(0.2f);
        InputFeed.Release(Key.F);
        // Makes sure that mounting is still under way. Otherwise the interruption would come too
        // late and the test would prove nothing.
        Assert.Equal(true, Ask("return require('game.interpolation').isOn(hero.body)"));
        Ask(interruption);
        Run(1);
        Assert.Equal("ON_FOOT", Ask("return hero.body.gait"));
        // The horse must not hide a defeated hero.
        var horse = (Entity)Ask("return require('game.actor').all[-20].entity")!;
        Assert.True(Vector3.Distance(hero.GetClientPos(), horse.GetClientPos()) >= leastDistance);
    }

    [Fact]
    public void Skills_are_aimed_at_a_selected_creature_while_it_is_in_range_and_otherwise_at_the_nearest()
    {
        // The hero stands at x = 152, so the creatures are 2 m and 9 m away on the same line.
        Ask("""
            for id, x in pairs { [2] = 154, [3] = 161 } do
              server.tell('Appear', { character = { id = id, name = 'Creeper', kind = 301, health = 60, most_health = 60, place = at(x, 118) } })
            end
            """);
        Assert.Equal(2L, FindTarget("moths"));
        // Leaves the farther creature selected. The first skill below reaches it, the second does
        // not and falls back to the nearest one.
        Ask("local target = require 'game.target' target.next() target.next()");
        Assert.Equal(3L, FindTarget("live_wire"));
        Assert.Equal(2L, FindTarget("mill_wheel"));
        // A blow against creature 2 must not draw the next skill away from the selected creature
        // 3.
        Ask("server.tell('Blow', { character = 1, skill = 2, hurt = { { target = 2, amount = 12, health = 48 } } })");
        Assert.Equal(3L, FindTarget("wisps"));

        static object? FindTarget(string skill)
        {
            // Gives the previous skill a second to pass. The target is then cleared, so a skill
            // that sends nothing returns null and not the old target.
            Run(1);
            return Ask($"server.target = nil require('game.fight').use '{skill}' return server.target");
        }
    }

    [Fact]
    public void A_click_selects_a_creature_and_leads_the_hero_to_an_item_or_a_person()
    {
        Ask("""
            put(148, 118)
            server.tell('Appear', { character = { id = 2, name = 'Creeper', kind = 301, health = 60, most_health = 60, place = at(155, 118) } })
            server.tell('Drop', { drop = 3, item = require('game.combat_config').items.honey_bread.id, count = 1, place = at(153, 121) })
            """);
        Run(1);
        // The hero stands between the camera and the creature.
        Click("require('game.actor').all[2].entity:GetClientPos() + Vector3(0, 0.5, 0)");
        Assert.Equal(2L, Ask("return require('game.target').body.id"));
        // Selecting a creature must not start a walk.
        Assert.False(hero.Moving());

        Click("Vector3(153, hero.body.entity:GetMapHeight(153, 2, 121) + 0.2, 121)");
        Run(3);
        // The wrapped send function records the item when the client asks to take it, so this also
        // shows that the hero got there.
        Assert.Equal(3L, Ask("return server.taken"));

        Ask("put(152, 145, 343)");
        Run(1);
        Click("require('game.actor').all[-6].entity:GetClientPos() + Vector3(0, 1, 0)");
        Run(3);
        Assert.Equal("Talk to the Smith", Ask("return require('game.interactions').text"));

        static void Click(string place)
        {
            // Projects a place in the world onto the screen. The press and the release fall into
            // separate frames, so that the game sees both.
            var point = CameraView.worldCamera!.WorldToScreenPoint((Vector3)Ask($"return {place}")!);
            InputFeed.PressMouse(MouseButton.Left, new Vector2(point.X, point.Y));
            GameLoop.RunFrame(0.02);
            InputFeed.ReleaseMouse(MouseButton.Left);
            GameLoop.RunFrame(0.02);
        }
    }

    /// <summary>On foot and on the horse, after random taps, drags, keys and jumps, at several frame rates.</summary>
    [Fact]
    public void The_hero_walks_to_the_last_tapped_position_and_keeps_his_heading_on_arrival()
    {
        // Wraps the method that starts a walk, so that tapped holds the point the game itself
        // chose for the tap.
        Ask("local click = hero.Hero.clickMove function hero.Hero:clickMove(x, y, z) tapped = Vector3(x, y, z) return click(self, x, y, z) end");
        // Lanterns and chests don't react: the hero would go to them instead.
        Ask("require('game.interactions').objects = function() return pairs {} end");
        for (int seed = 1; seed <= 80; seed++)
        {
            var chance = new Random(seed);
            // Low and high frame rates, because errors in movement can depend on the length of a
            // step.
            float frame = chance.Next(3) switch { 0 => 0.008f, 1 => 0.033f, _ => 0.05f };
            var log = new List<string> { $"seed {seed}", $"{frame} s" };
            // Even seeds start beside the horse and mount it, odd seeds start on foot.
            if (seed % 2 == 0)
            {
                Ask("put(158, 106)");
                Run(0.5f);
                Ask("require('game.interactions').perform()");
                Run(1);
            }

            for (int i = 0; i < 8; i++)
            {
                log.Add(Steer(chance));
                CheckRunning((float)chance.NextDouble() * 0.8f, frame, log);
            }

            // Held keys would steer the hero away from the path of the last tap.
            foreach (var key in walking) InputFeed.Release(key);
            CheckRunning((float)chance.NextDouble() * 0.2f, frame, log);
            // Only the last tap may count. If it starts no walk, tapped stays nil and the arrival
            // is not checked. The same holds for a path of fewer than two points or one that
            // starts 0.9 m or more from the hero.
            Ask("tapped = nil");
            log.Add(Tap(chance));
            // He may also have tapped a person. In flight and in the water, no path begins.
            if (!hero.isFly && Ask("return tapped") is Vector3 point && hero.CalculatePath(point) is [var start, .., var end] && Vector3.Distance(start, hero.GetClientPos()) < 0.9f)
                CheckArrival(end, frame, log);
            // Brings the hero back on foot to the same place for the next seed.
            Ask("require('game.riding').dismount() put(152, 118)");
            Run(2);
        }
    }

    [Fact]
    public void Animation_and_server_position_match_the_hero_after_random_input()
    {
        for (int seed = 1; seed <= 40; seed++)
        {
            var chance = new Random(seed);
            float frame = chance.Next(3) switch { 0 => 0.008f, 1 => 0.02f, _ => 0.05f };
            var log = new List<string> { $"seed {seed}" };
            for (int i = 0; i < 12; i++)
            {
                log.Add(Act(chance));
                CheckRunning((float)chance.NextDouble() * 0.8f, frame, log);
            }

            foreach (var key in walking) InputFeed.Release(key);
            // Closes the panels that random keys have opened, one after the other, until none is
            // left.
            Ask("local panels = require 'ui.panels' while panels.isAnyOpen() do panels.escape() end");
            // At least four steps of one second follow, then more until the hero rests, up to 80.
            // CheckRest fails if he is still busy after that.
            log.Add("rest");
            // A flight from the highest place takes a minute.
            for (int i = 0; i < 80 && (i < 4 || !IsAtRest()); i++) CheckRunning(1, frame, log);
            CheckRest(log);
            // Revives the hero only if he is down, before he is put back for the next seed.
            Ask("rise()");
            Run(0.1f);
            Ask("require('game.riding').dismount() put(152, 118)");
            Run(2);
        }
    }

    /// <summary>Taps, drags the camera, presses or releases a key, or jumps.</summary>
    private static string Steer(Random chance)
    {
        // Of six equally likely numbers, two tap, one drags, one jumps and two toggle a key.
        switch (chance.Next(6))
        {
            case < 2:
                return Tap(chance);
            case 2:
                var from = new Vector2(chance.Next(400, 934), chance.Next(150, 500));
                InputFeed.PressMouse(MouseButton.Left, from);
                // Five moves with a frame each. The random offset is multiplied by the step, so
                // the pointer can swing farther towards the end.
                for (int i = 1; i < 6; i++)
                {
                    InputFeed.MoveMouse(from + new Vector2(i * chance.Next(-40, 40), i * chance.Next(-10, 10)));
                    GameLoop.RunFrame(0.02);
                }

                InputFeed.ReleaseMouse(MouseButton.Left);
                return "drag";
            case 3:
                Ask("hero.jump()");
                return "jump";
            default:
                var key = walking[chance.Next(walking.Length)];
                // A second choice of the same key releases it.
                if (Keyboard.IsHeld(key)) InputFeed.Release(key);
                else InputFeed.Press(key);
                return $"{key}";
        }
    }

    private static string Tap(Random chance)
    {
        // Taps stay in the middle part of the 1334 by 750 screen, at least 400 from its left and
        // right edges.
        var point = new Vector2(chance.Next(400, 934), chance.Next(150, 500));
        InputFeed.PressMouse(MouseButton.Left, point);
        GameLoop.RunFrame(0.02);
        InputFeed.ReleaseMouse(MouseButton.Left);
        GameLoop.RunFrame(0.02);
        return $"tap {point}";
    }

    private string Act(Random chance)
    {
        // Of eight equally likely numbers, three toggle a walking key, two tap an acting key, one
        // clicks and two run an event.
        switch (chance.Next(8))
        {
            case < 3:
                var key = walking[chance.Next(walking.Length)];
                if (Keyboard.IsHeld(key)) InputFeed.Release(key);
                else InputFeed.Press(key);
                return $"{key}";
            case < 5:
                key = acting[chance.Next(acting.Length)];
                InputFeed.Press(key);
                GameLoop.RunFrame(0.02);
                InputFeed.Release(key);
                return $"{key}";
            case 5:
                var point = new Vector2(chance.Next(400, 934), chance.Next(150, 500));
                InputFeed.PressMouse(MouseButton.Left, point);
                GameLoop.RunFrame(0.02);
                InputFeed.ReleaseMouse(MouseButton.Left);
                return $"click {point}";
            default:
                // Entries that are listed twice, such as fall() and lift(), are twice as likely.
                string what = events[chance.Next(events.Length)];
                Ask(what);
                return what;
        }
    }

    /// <summary>
    /// Runs frames for the given time and fails if the hero shows the run animation for 0.25 s
    /// without getting anywhere. At 0.033 s a frame, seven frames in a row pass with 0.231 s and
    /// the eighth fails with 0.264 s.
    /// </summary>
    private void CheckRunning(float seconds, float frame, List<string> log)
    {
        float onTheSpot = 0;
        for (float time = 0; time < seconds; time += frame)
        {
            var before = hero.GetClientPos();
            GameLoop.RunFrame(frame);
            // Slower than 0.2 m/s counts as standing. Scaling by the frame keeps this limit the
            // same at each frame rate.
            bool moves = Vector3.Distance(before, hero.GetClientPos()) > 0.2f * frame;
            // One frame with real movement, or without the run animation, starts the count again.
            onTheSpot = hero.getIsRunning() && !moves ? onTheSpot + frame : 0;
            Assert.True(onTheSpot < 0.25f, $"He runs on the spot: {Tell(log)}");
        }
    }

    /// <summary>Waits until the hero has walked to a position. If the last metre was straight, he must still face in its direction.</summary>
    private void CheckArrival(Vector3 end, float frame, List<string> log)
    {
        // The corner is the place where the direction last changed by more than 5 degrees, at
        // first the start of the walk.
        var (heading, corner) = (Vector3.Zero, hero.GetClientPos());
        // The first half second is granted in any case, so that the walk can begin. A hero who is
        // still moving after 60 s fails below.
        for (float time = 0; time < 0.5f || (hero.Moving() && time < 60); time += frame)
        {
            var before = hero.GetClientPos();
            CheckRunning(frame, frame, log);
            // The path can change on the way, so its latest end replaces the expected one.
            if (hero.GetNaviPath() is [.., var last]) end = last;
            var step = (hero.GetClientPos() - before) with { Y = 0 };
            // A tiny step says little about the direction and would set a false corner.
            if (step.Length() < 0.2f * frame) continue;
            if (Mathx.Angle(heading, step) > 5) corner = before;
            heading = step;
        }

        var place = hero.GetClientPos();
        // Heights are left out, since the end of the path need not lie exactly at the hero's feet.
        Assert.True(!hero.Moving() && Vector3.Distance(end with { Y = 0 }, place with { Y = 0 }) < 0.1f, $"He should be at {end}: {Tell(log)}");
        // The heading is checked only if the last straight part was longer than 1 m. After a final
        // stretch of 0.6 m, for example, he may face elsewhere.
        bool isTurned = Vector3.Distance(corner, place) > 1 && Mathx.Angle(heading, hero.positionAgent!.Forward) > 5;
        Assert.False(isTurned, $"He walked towards {heading}: {Tell(log)}");
    }

    /// <summary>
    /// Asked anew at each use, because RunUntil repeats it until the model's tasks are finished and
    /// the animator exists.
    /// </summary>
    private bool HasBody => hero.modelView!.IsAllTaskFinished() && hero.animator;

    private bool IsAtRest() => hero is { isFly: false, isFreeFall: false } && !hero.IsJumping() && !hero.Moving();

    private void CheckRest(List<string> log)
    {
        // An event such as dressing may have left model tasks unfinished, and the animator is used
        // right after this.
        Assert.True(TemporaryGame.RunUntil(() => HasBody), Tell(log));
        hero.animator!.MovesUnseen = true;
        Run(2);
        Assert.True(HasBody, Tell(log));
        // Comparing with true in Lua turns a missing value into false.
        bool isDown = Ask("return hero.body.isDown == true") is true;
        Assert.True(IsAtRest() && isDown == hero.InDeadState() && !hero.animator.GetBool("moving"), $"He is busy: {Tell(log)}");
        var place = hero.GetClientPos();
        // The hero stands if he is within 0.2 m of the map height. Otherwise a sphere of radius
        // 0.35 m is moved down from 0.6 m above his feet, so its lowest point goes from 0.25 m
        // above to 0.45 m below them. This also accepts an edge that carries him beside his
        // centre.
        bool stands = MathF.Abs(place.Y - hero.GetMapHeight(place.X, place.Y, place.Z)) < 0.2f
            || PhysicsWorld.SphereCast(place + new Vector3(0, 0.6f, 0), 0.35f, -Vector3.UnitY, 0.7f, hero.GetMapHeightColliderLayer(), out _);
        Assert.True(stands, $"He floats: {Tell(log)}");
        float head = hero.GetHitHeight(true);
        // The head is below 1.3 m when he is down or swims, and above 1.5 m when he stands. On a
        // mount, its height is not limited.
        Assert.True(isDown || hero.isSwimming ? head < 1.3f : hero.mount || head > 1.5f, $"His head is at {head}: {Tell(log)}");
        // The position known to the server is compared only for a hero who is up.
        if (isDown) return;
        var known = (Vector4)Ask("local at = server.place return Vector4(at.x, at.y, at.z, at.yaw)")!;
        // The smallest angle between two headings, also across north: for 350 and 10, (350 - 10 +
        // 540) % 360 is 160, and 160 - 180 gives a turn of 20.
        float turn = MathF.Abs(((known.W - hero.GetFaceTo() + 540) % 360) - 180);
        // The server may be off by less than 0.1 m and 6 degrees, and the last speed it heard of
        // must be 0.
        Assert.True(Vector3.Distance(known.AsVector3(), place) < 0.1f && turn < 6 && Ask("return server.speed == 0") is true, $"Others see him at {known}: {Tell(log)}");
    }

    /// <summary>
    /// Assertions build this text even when they pass, so it must work without an animator and must
    /// not change the game.
    /// </summary>
    private string Tell(List<string> log) => $"{hero.animator.OrNull()?.GetState().Name} {hero.State} at {hero.GetCurrentPosition()} after {string.Join(", ", log)}";

    private static void Run(float seconds)
    {
        // Plays in steps of 0.02 s, so 0.5 s takes about 25 frames. Keys and scripts take effect
        // only as these frames run.
        for (float time = 0; time < seconds; time += 0.02f) GameLoop.RunFrame(0.02);
    }

    /// <summary>
    /// Returns the first result of the script, or null if it has none. Lua integers arrive as long,
    /// which is why the tests compare with 2L and 3L.
    /// </summary>
    private static object? Ask(string script) => AppFacade.luaManager.DoString(script) is [var first, ..] ? first : null;
}
