using System.Text.Json.Nodes;

namespace Play.Tests;

/// <summary>Plays the whole evening: lanterns, vaults, boss and morning. Finds sounds, animations and effects that are never played in it.</summary>
public sealed class EveningTests(SampleGame game) : IClassFixture<SampleGame>
{
    /// <summary>The content that this test doesn't play, with the reason.</summary>
    private static readonly string[] exceptions =
    [
        // Played before the scripts are loaded, and so before the recording begins.
        "splash",

        // In the character editor.
        "glance_left", "glance_right",

        // A defeat of the hero.
        "101_ani/die", "101_ani/born", "101_ani/drift", "event:/Fx/People/Fall/down", "event:/Fx/People/Rise/rise",

        // Created directly, not as effects of an entity: the guide moth, the leaves in the valley, and the samples that warm up the shaders.
        "effect/prefabs/moth.prefab", "effect/leaves.prefab", "effect/prefabs/samples.prefab",

        // The warning decal for box-shaped skill areas, which no creature of this game uses.
        "effect/prefabs/npc/ef_yujing_01.prefab",

        // The camera shake of a fast flight that begins sideways. These wings always fly where the camera looks.
        "boostFly_camera",
    ];

    /// <summary>
    /// Lua functions for the test. At the lake, a script opens the wings in mid-air: on a busy machine, the jump would be over before the key is
    /// pressed again. "lay" is the time from the boss's defeat until it despawns, in seconds.
    /// </summary>
    private const string Tour = """
        local hero, fight, actor = require 'game.hero', require 'game.fight', require 'game.actor'
        local turn = 0
        tour = {}
        function tour.go(x, y, z, yaw) if hero.body and not hero.body.isDown then hero.teleport { x = x, y = y, z = z, yaw = yaw or 0 } end end
        function tour.goTo(name, distance)
          local found = GameObject.Find(name).Transform
          local at = found.Position + found.Forward * distance
          tour.go(at.X, at.Y + 0.5, at.Z, 270)
        end
        function tour.standByTheLake()
          tour.go(128, 40, 118, 270)
          shore = hero.place().Y
        end
        OnFrame:Add(function()
          local entity = shore and hero.body and hero.body.entity
          if entity and not entity.isFly and entity:IsJumping() and hero.place().Y > shore + 0.6 then hero.jump() end
        end)
        function tour.fall() hero.body.entity.positionAgent.Position = hero.place() + Vector3(0, 5, 0) end
        function tour.strike(...)
          turn = turn + 1
          fight.use((select(turn % select('#', ...) + 1, ...)))
        end
        function tour.bossHealth()
          for _, body in pairs(actor.all) do if body.kind and body.kind.name == 'keeper' then return body.health / body.mostHealth end end
          return 0
        end
        function tour.hasPlayed(names)
          local played = ';' .. PlayedContent.Names .. ';'
          for name in names:gmatch '%S+' do if not played:find(name, 1, true) then return false end end
          return true
        end
        actor.despawning:Add(function(body)
          if body.isDown and body.kind and body.kind.name == 'keeper' then lay = Time.GameTime - body.fellAt end
        end)
        """;

    [Fact]
    public void Lighting_the_lanterns_and_defeating_the_boss_ends_the_night_and_all_sounds_animations_and_effects_are_played()
    {
        game.StopServer();
        game.StartServer(WriteConfiguration());
        using var ada = new RunningClient(game, "ada");
        ada.Ask(Tour.ReplaceLineEndings(" "));
        ada.Ask("PlayedContent.IsRecording = true");
        GameFlowTests.ReachTitle(ada);
        GameFlowTests.Enter(ada, "Ada");
        // So that the game keeps its frame rate on a busy machine.
        ada.IsRendered = false;
        using var ben = new RunningClient(game, "ben");
        GameFlowTests.ReachTitle(ben);
        GameFlowTests.Enter(ben, "Ben");

        RoamTheValley();
        Fight();
        LightTheLanterns();
        ben.WaitUntil("require('game.evening').isOpen()");
        ben.SaveScreenshot("evening 1 lanterns");
        VisitTheTower();
        DefeatTheBoss();
        ben.WaitForNotification("Ada has beaten");
        ben.Quit();
        SeeTheMorning();
        foreach (var (hour, music) in new[] { (6, "Dawn"), (12, "Day"), (22, "Night") })
        {
            ada.Ask($"require('game.day_lighting').hour = function() return {hour} end");
            AwaitPlayed($"Music/{music}");
        }

        string[] played = ada.Ask("PlayedContent.Names").Split(';');
        ada.Quit();
        string[] missing = [.. PlayableContent.List().Where(names => !names.Intersect(played).Any()).Select(static names => names[0]).Except(exceptions)];
        Assert.True(missing.Length == 0, $"Never played: {string.Join(", ", missing)}");
        Assert.DoesNotContain("is missing in", ada.Log);

        void RoamTheValley()
        {
            ada.Press("Escape");
            ada.See("Common/menu_panel");
            ada.Press("Escape");
            // Footsteps on grass and sand, in the brook and on wood, and a fall.
            foreach (string start in (string[])["go(152, 4, 86)", "go(139, 1, 102, 90)", "go(129, 1, 127.6, 270)", "fall()"])
            {
                ada.Ask($"tour.{start}");
                ada.Ask("arrival = Time.GameTime + 1.2");
                ada.HoldKeyUntil("W", "Time.GameTime > arrival");
            }

            ada.Ask("tour.goTo('Loose terrace', 0)");
            AwaitPlayed("terrace/fallrock");
            ada.Ask("tour.goTo('Beehive', 2)");
            AwaitPlayed("Nature/Bees");
            ada.Ask("tour.go(158.5, 3, 108.5)");
            Accept(@"Ride the miller\'s horse");
            AwaitPlayed("People/Mount");
            ada.HoldKeyUntil("W", "tour.hasPlayed('501_ani/move')");
            AwaitPlayed("501_ani/jump", () => ada.Press("Space"));
            ada.Ask("require('game.riding').dismount()");

            // A flight from the shore that dives into the lake. It begins again if it has passed the lake.
            const string dive = "tour.hasPlayed('601_ani/glide People/Plunge People/Stroke')";
            ada.WaitUntil(dive, () =>
            {
                ada.Ask("tour.standByTheLake()");
                ada.WaitUntil("require('game.hero').body.entity.isFly", () => ada.Press("Space"));
                ada.Ask("shore = nil");
                ada.HoldKeyUntil("W", "tour.hasPlayed('boostFly_camera_straight')");
                ada.HoldKeyUntil("W", $"{dive} or require('game.hero').place().X < 60");
            });
        }

        void Fight()
        {
            ada.Ask("tour.go(155, 3, 95)");
            ada.Ask("skills = require('game.skills').all");
            for (int i = 1; i <= ada.Measure("#skills"); i++) ada.WaitUntil($"require('game.fight').use(skills[{i}].name)");
            ada.HoldKeyUntil("W", "tour.hasPlayed('101_ani/run_b')");
            const string strike = "tour.strike('live_wire', 'mill_wheel')";
            ada.Ask("tour.go(173.5, 30, 171, 90)");
            AwaitPlayed("301_ani/move 301_ani/pounce 301_ani/claw");
            AwaitPlayed("301_ani/hit 301_ani/die 301_ani/born", () => ada.Ask(strike));
            // So near to the slinger that it retreats.
            ada.Ask("tour.go(150, 30, 194)");
            AwaitPlayed("302_ani/move 302_ani/clod");
            AwaitPlayed("302_ani/hit 302_ani/die 302_ani/born", () => ada.Ask(strike));
            ada.Ask("tour.go(138, 30, 185, 180)");
            AwaitPlayed("303_ani/move 303_ani/stomp heavy_blow");
            AwaitPlayed("303_ani/hit 303_ani/die 303_ani/born", () => ada.Ask(strike));
            ada.Ask("tour.go(149, 3, 120)");
            AwaitPlayed("People/Sheathe");
        }

        void LightTheLanterns()
        {
            // From the bridge through the hamlet to the field.
            string[] places = ["150.4, 3, 107.6", "152.6, 2, 117.6", "161.3, 2, 115.6", "153.9, 2, 128.8", "130.8, 1, 130.6", "158.4, 4, 171.3"];
            for (int i = 0; i < places.Length; i++)
            {
                ada.WalkTo($"Vector3({places[i]})");
                Light(i + 1);
            }
        }

        // Lights the lanterns on the pasture and at the watchtower, with its chest and the swarm.
        void VisitTheTower()
        {
            foreach (int lantern in (ReadOnlySpan<int>)[7, 8])
            {
                ada.Ask($"lamp = require('game.lanterns').lamp({lantern}) tour.go(lamp.X + 0.8, lamp.Y, lamp.Z + 0.5)");
                Light(lantern);
            }

            ada.Ask("require('ui.lock_panel').ask({ 1 }, function() require('game.chests').open 'strongbox' end)");
            ada.See("Common/lock_panel");
            ada.Press("Return");
            AwaitPlayed("UI/Refused");
            AwaitPlayed("UI/Notch", () => ada.Press("Digit1"));
            ada.Press("Return");
            AwaitPlayed("open_chest");
            ada.Ask("tour.go(97, 30, 196, 270)");
            AwaitPlayed("Mite/skill1");
            AwaitPlayed("Mite/die", () => ada.Ask("tour.strike('mill_wheel')"));
            AwaitPlayed("People/Eat", () => ada.Press("Q"));
            ada.WalkTo("Vector3(93, 27, 205.5)");
            ada.WaitUntil("require('scene.scenes').name == 'vaults'");
        }

        void DefeatTheBoss()
        {
            GameFlowTests.Arrive(ada);

            // The prize wheel works before the boss fight.
            ada.WaitUntil("require('game.hero').body.id ~= 0");
            ada.Ask("tour.goTo('Prize wheel', 1.6)");
            ada.Ask("player.forgetNotifications()");
            Accept("Turn the wheel");
            AwaitPlayed("Things/Wheel Music/Vaults");
            ada.WaitForNotification("You have found");

            // The cutscene stops a hero who has clicked the middle of the hall.
            ada.Ask("hall = GameObject.Find(\"Keeper's hall\").Transform.Position tour.go(hall.X + 10, 0, hall.Z, 270)");
            ada.ClickGround("hall");
            ada.WaitUntil("require('game.cutscenes').isOn");
            Assert.Equal("false", ada.Ask("require('game.hero').body.entity:Moving()"));
            ada.SaveScreenshot("evening 2 keeper");
            ada.WaitUntil("not require('game.cutscenes').isOn");
            ada.See("World/skills_panel");

            // So near to the boss that it attacks.
            ada.Ask("tour.goTo(\"Keeper's hall\", 0)");
            string[] keys = ["Digit2", "Digit3", "Digit4", "Digit6", "Digit1"];
            int used = 0;
            void Strike() => ada.Press(keys[used++ % keys.Length]);
            foreach (var (health, moves) in new[] { (1f, "move dark_moths sweep slab"), (0.6f, "dark_swallows crash"), (0.25f, "knell dark_stars"), (0, "die") })
            {
                ada.WaitUntil(FormattableString.Invariant($"tour.bossHealth() <= {health}"), Strike);
                AwaitPlayed(string.Join(' ', moves.Split(' ').Select(static move => $"304_ani/{move}")));
                if (health == 1) AwaitPlayed("304_ani/hit", Strike);
            }

            // The boss stays until its animation is over, despite the slow motion.
            ada.WaitUntil("lay ~= nil");
            Assert.InRange(ada.Measure("lay"), 3, double.MaxValue);
            AwaitPlayed("Things/Portal");
        }

        // After the exit, the cutscene of the morning plays.
        void SeeTheMorning()
        {
            ada.LeaveSceneAt(48, 3, 3);
            ada.WaitUntil("require('game.cutscenes').isOn");
            ada.SaveScreenshot("evening 3 morning");
            ada.Press("Escape");
            ada.See("World/skills_panel");
            Assert.InRange(ada.Measure("require('game.day_lighting').hour()"), 0.01, 12);
        }

        // The server refuses while a creature is near, such as one that still chases her after the fights. Its successor leaves her alone.
        void Light(int count) =>
            ada.WaitUntil($"require('game.evening').count() == {count}", () =>
            {
                if (ada.Ask(RunningClient.Offers("Light the lantern")) == "true") ada.Press("F");
                else if (ada.Ask(RunningClient.Offers("The mist is too near")) == "true") ada.Ask("tour.strike('live_wire', 'mill_wheel')");
            });

        void Accept(string offer)
        {
            ada.ReadPrompt(offer);
            ada.Press("F");
        }

        // Repeats the action until all the names are recorded.
        void AwaitPlayed(string names, Action? action = null) =>
            ada.WaitUntil($"tour.hasPlayed('{names}')", () =>
            {
                action?.Invoke();
                ada.WaitFrames(5);
            });
    }

    /// <summary>Writes a server configuration in which the hero can teleport, and creatures soon respawn and hardly hurt. Returns its folder.</summary>
    private string WriteConfiguration()
    {
        string folder = Directory.CreateDirectory(Path.Combine(game.Files, "../numbers")).FullName;
        var (fights, limits) = (PlayableContent.Read("scripts/cfg/fights.json"), PlayableContent.Read("../server/GameServer/limits.json"));
        foreach (var (name, creature) in fights["creatures"]!.AsObject())
        {
            var skills = creature!["skills"]!.AsArray().Concat(creature["phases"]?.AsArray().SelectMany(static phase => phase!["skills"]!.AsArray()) ?? []);
            // Between its skills, a creature walks and reacts to hits.
            foreach (var skill in skills) (fights["skills"]![(string)skill!]!["cooldown"], fights["skills"]![(string)skill!]!["damage"]) = (8, 1);
            if (name == "keeper") continue;
            creature["respawnSeconds"] = 3;
            creature["aggroRange"] = 9;
            creature["health"] = 60;
        }

        // The hero survives everything, also the hit that is strong enough for the heavy camera shake.
        fights["players"]!["health"] = 2000;
        fights["skills"]!["stomp"]!["damage"] = 250;

        // Away from the lanterns, which can't be lit near a creature.
        foreach (var (name, x, z) in new[] { ("creeper", 182, 171), ("slinger", 150, 197), ("hulk", 138, 178) }) fights["creatures"]![name]!["spawnPoints"] = new JsonArray(new JsonArray(x, z));
        limits["maxSpeed"] = 100_000;
        File.WriteAllText(Path.Combine(folder, "fights.json"), fights.ToJsonString());
        File.Copy(Path.Combine(PlayableContent.Sources, "scripts/cfg/evening.json"), Path.Combine(folder, "evening.json"));
        File.WriteAllText(Path.Combine(folder, "limits.json"), limits.ToJsonString());
        return folder;
    }
}
