using System.Text.Json.Nodes;
using Engine.Platform;

namespace Play.Tests;

/// <summary>Plays the whole evening: lanterns, vaults, boss and morning.</summary>
public sealed class EveningTests(SampleGame game) : IClassFixture<SampleGame>
{
    [Fact]
    public void Lighting_the_lanterns_and_defeating_the_boss_ends_the_night()
    {
        game.StopServer();
        game.StartServer(WriteConfiguration());
        using var ada = new RunningClient(game, "ada");
        using var ben = new RunningClient(game, "ben");
        foreach (var player in (RunningClient[])[ada, ben])
        {
            GameFlowTests.ReachTitle(player);
            GameFlowTests.Enter(player, player == ada ? "Ada" : "Ben");
        }

        // The lanterns from the bridge through the hamlet to the field.
        string[] places = ["150.4, 3, 107.6", "152.6, 2, 117.6", "161.3, 2, 115.6", "153.9, 2, 128.8", "130.8, 1, 130.6", "158.4, 4, 171.3"];
        for (int i = 0; i < places.Length; i++)
        {
            ada.WalkTo($"Vector3({places[i]})");
            ada.ReadPrompt("Light the lantern");
            ada.Press("F");
            ada.WaitUntil($"require('game.evening').count() == {i + 1}");
        }

        ben.WaitUntil("require('game.evening').isOpen()");
        ben.SaveScreenshot("evening 1 lanterns");

        ada.WalkTo("Vector3(93, 27, 205.5)");
        ada.WaitUntil("require('scene.scenes').name == 'vaults'");
        ada.WaitUntil("require('scene.scenes').isReady");

        // The prize wheel works before the boss fight.
        ada.Read("World/hero_panel/Hero/Left", "200 / 200");
        ada.Ask("wheel = GameObject.Find('Prize wheel').Transform; at = wheel.Position + wheel.Forward * 1.6; require('game.hero').teleport({ x = at.X, y = 0, z = at.Z, yaw = 0 })");
        ada.ReadPrompt("Turn the wheel");
        ada.Press("F");
        ada.WaitForNotification("You have found");

        // The cutscene stops a hero who has clicked the middle of the hall.
        ada.Ask("hall = GameObject.Find(\"Keeper's hall\").Transform.Position; require('game.hero').teleport({ x = hall.X + 10, y = 0, z = hall.Z, yaw = 270 })");
        ada.WaitFrames(10);
        ada.ClickGround("hall");
        ada.WaitUntil("require('game.cutscenes').isOn");
        Assert.Equal("false", ada.Ask("require('game.hero').body.entity:Moving()"));
        ada.WaitFrames(5);
        ada.SaveScreenshot("evening 2 keeper");
        ada.Press("Escape");
        ada.See("World/skills_panel");
        string[] skills = ["Digit2", "Digit3", "Digit4", "Digit6", "Digit1"];
        int used = 0;
        ada.Ask("require('game.actor').despawning:Add(function(body) if body.isDown then lay = Time.GameTime - body.fellAt end end)");
        ben.WaitUntil("player.wasTold('Ada has beaten')", () => ada.Press(skills[used++ % skills.Length]));

        // The boss stays until its animation is over, despite the slow motion.
        ada.WaitUntil("lay ~= nil");
        Assert.Equal("true", ada.Ask("lay > 3"));

        // After the exit, the cutscene of the morning plays.
        ada.LeaveSceneAt(48, 3, 3);
        ada.WaitUntil("require('game.cutscenes').isOn");
        ada.WaitFrames(5);
        ada.SaveScreenshot("evening 3 morning");
        ada.Press("Escape");
        ada.See("World/skills_panel");
        Assert.Equal("true", ada.Ask("require('game.day_lighting').hour() > 0 and require('game.day_lighting').hour() < 12"));
        ada.Quit();
        ben.Quit();
    }

    /// <summary>Writes a server configuration with peaceful creatures and a boss that even a slow machine can defeat. Returns its folder.</summary>
    private string WriteConfiguration()
    {
        string folder = Directory.CreateDirectory(Path.Combine(game.Files, "../numbers")).FullName, scripts = Path.Combine(SampleGame.Artifacts, "../game/scripts/cfg");
        File.Copy(Path.Combine(scripts, "evening.json"), Path.Combine(folder, "evening.json"));
        var numbers = JsonNode.Parse(File.ReadAllText(Path.Combine(scripts, "fights.json")), documentOptions: RelaxedJson.Form)!;
        foreach (var (name, creature) in numbers["creatures"]!.AsObject()) creature![name == "keeper" ? "health" : "aggroRange"] = name == "keeper" ? 90 : 0;
        foreach (var skill in numbers["creatures"]!["keeper"]!["skills"]!.AsArray()) numbers["skills"]![(string)skill!]!["damage"] = 1;
        numbers["creatures"]!["keeper"]!["phases"] = new JsonArray();
        // The swarm at the tower would attack.
        numbers["swarms"] = new JsonObject();
        File.WriteAllText(Path.Combine(folder, "fights.json"), numbers.ToJsonString());
        return folder;
    }
}
