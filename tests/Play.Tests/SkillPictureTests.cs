/*
 * Drives a running client by key presses and Lua expressions, then judges it by its screen
 * pictures, its log and its script state. Both tests use one packed SampleGame but start a client
 * of their own, wait for the title screen through GameFlowTests.ReachTitle and end with Quit. The
 * first test reads the skill names from the game's own tables, so a new skill is tested without a
 * change here.
 */
using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Play.Tests;

/// <summary>The developers' scenes: saves an image of every skill, and tests free-walk mode.</summary>
public sealed class SkillPictureTests(SampleGame game) : IClassFixture<SampleGame>
{
    [Fact]
    public void Every_skill_of_players_and_creatures_has_a_visible_effect()
    {
        using var maker = new RunningClient(game, "maker");
        GameFlowTests.ReachTitle(maker);
        // The shortest comes first: it would be over before the loading screen has faded out.
        string[] skills = maker.Ask("""
            (function()
              local skills, names = require('cfg.looks').skills, {}
              for name in pairs(skills) do names[#names + 1] = name end
              table.sort(names, function(a, b) return skills[a].cast.duration < skills[b].cast.duration end)
              return table.concat(names, ' ')
            end)()
            """.ReplaceLineEndings(" ")).Split(' ');
        // Assert.All goes on after a failed skill, so one run reports each skill whose picture has
        // fewer than 150 bright pixels.
        Assert.All(skills, skill => Assert.InRange(CountBrightPixels(maker.SaveSkillFrames(skill)), 150, int.MaxValue));
        Assert.DoesNotContain("LuaException", maker.Log);
        maker.Quit();
    }

    [Fact]
    public void The_hero_can_walk_and_fly_in_free_walk_mode()
    {
        using var maker = new RunningClient(game, "walker");
        GameFlowTests.ReachTitle(maker);
        maker.Ask("require('makers.start') and require('scene.scenes').open 'freewalk'");
        maker.See("Common/FreeWalkUI");
        // Not declared local, so the expressions sent later can still read it.
        maker.Ask("start = require('game.hero').place()");
        maker.HoldKeyUntil("W", "Vector3.Distance(require('game.hero').place(), start) > 2");

        maker.Press("Escape");
        maker.See("Common/menu_panel/Panel");
        // Space closes the menu here and must not reach the hero as well, so he is still on foot
        // afterwards.
        maker.Press("Space");
        maker.Miss("Common/menu_panel/Panel");
        Assert.Equal("false", maker.Ask("require('game.hero').body.entity.isFly"));

        // Near the ground, the wings close.
        maker.Press("Space");
        maker.WaitUntil("require('game.hero').body.entity.isFly");
        // Climbs more than 1 above the start, so that the landing below 0.5 is a real descent.
        maker.HoldKeyUntil("Q", "require('game.hero').place().Y > start.Y + 1");
        maker.Press("Space");
        maker.WaitUntil("not require('game.hero').body.entity.isFly and require('game.hero').place().Y < start.Y + 0.5");
        // Measured again, so that only steps taken after the landing count towards the distance of
        // 2.
        maker.Ask("start = require('game.hero').place()");
        maker.HoldKeyUntil("W", "Vector3.Distance(require('game.hero').place(), start) > 2");
        maker.Ask("require('scene.scenes').open 'makers'");
        maker.Miss("Common/FreeWalkUI");
        maker.Quit();
    }

    /// <summary>Counts very bright pixels. On this stage, only effects have them.</summary>
    private static int CountBrightPixels(string picture)
    {
        int count = 0;
        // Views the bytes as pixels without a copy. The strongest channel decides: (255, 0, 0)
        // counts, (248, 248, 248) doesn't.
        foreach (var pixel in MemoryMarshal.Cast<byte, Color32>(Texture2D.Decode(File.ReadAllBytes(picture))!.Data))
            if (Math.Max(pixel.R, Math.Max(pixel.G, pixel.B)) > 248) count++;
        return count;
    }
}
