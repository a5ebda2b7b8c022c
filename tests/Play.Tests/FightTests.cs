namespace Play.Tests;

/// <summary>Two players fight in the fields behind the hamlet.</summary>
public sealed class FightTests(SampleGame game) : IClassFixture<SampleGame>
{
    private const string Hero = "require('game.hero').body";

    /// <summary>Lua: "struck" has the attackers of the first defeated creature, its health after each hit, and its position.</summary>
    private const string Notes = """
        struck = {}
        do
          local fight, blows = require('game.fight'), {}
          fight.damaged:Add(function(body, _, by)
            local known = blows[body] or { by = {}, left = '' }
            blows[body] = known
            known.left = known.left .. ' ' .. body.health
            if by then known.by[by.name or 'me'] = true end
          end)
          fight.defeated:Add(function(body)
            if body.kind and not struck.left then struck = { by = blows[body].by, left = blows[body].left, at = body.entity:GetClientPos() } end
          end)
        end
        """;

    /// <summary>Lua: "fallen" returns a defeated other player, and "seconds" is the last text of the cast bar.</summary>
    private const string Casting = """
        seconds = ''
        function fallen()
          for _, body in pairs(require('game.actor').all) do
            if body.isDown and not body.kind and not body.isMainPlayer then return body end
          end
        end
        OnFrame:Add(function()
          local text = player.reads 'World/skills_panel/Cast/Label'
          if text ~= '' then seconds = text end
        end)
        """;

    [Fact]
    public void Two_players_defeat_a_creature_one_of_them_gets_its_loot_and_one_revives_the_other()
    {
        using var ada = new RunningClient(game, "ada");
        using var ben = new RunningClient(game, "ben");
        RunningClient[] both = [ada, ben];
        foreach (var player in both)
        {
            GameFlowTests.ReachTitle(player);
            GameFlowTests.Enter(player, player == ada ? "Ada" : "Ben");
            player.Ask(Notes.ReplaceLineEndings(" "));
        }

        // Both walk at the same time, so that neither has to fight alone.
        ben.Ask("player.hasWalkedTo(Vector3(161, 3, 153))");
        ada.WalkTo("Vector3(163, 3, 154)");
        ben.WalkTo("Vector3(161, 3, 153)");
        ada.WaitUntil("struck.left ~= nil", () =>
        {
            ada.Press("Digit2");
            ben.Press("Digit3");
        });

        ada.SaveScreenshot("9 fight");
        ben.WaitUntil("struck.left ~= nil");
        Assert.Equal(ada.Ask("struck.left"), ben.Ask("struck.left"));
        Assert.Equal(("true", "true"), (ada.Ask("struck.by.me and struck.by.Ben"), ben.Ask("struck.by.me and struck.by.Ada")));

        // The loot's owner picks it up when walking over it.
        foreach (var player in both) player.WalkTo("struck.at");
        int Found() => both.Sum(static player => int.Parse(player.Ask("require('game.bag').count 'dew'")));
        Assert.True(SpinWait.SpinUntil(() => Found() > 0, RunningClient.Timeout));
        ada.WaitFrames(20);
        Assert.Equal(1, Found());

        // In the middle of the other creatures, she is soon defeated.
        const string isDown = $"{Hero}.isDown";
        ada.WalkTo("Vector3(168, 5, 168)");
        ada.WaitUntil(isDown);
        ben.SaveScreenshot("10 fallen");

        // A player who joins later sees her lying there.
        ben.Press("Escape");
        ben.Click("Common/menu_panel/Panel/Leave");
        GameFlowTests.ReachTitle(ben);
        ben.Click("Common/login_panel/Entrance/Enter");
        GameFlowTests.Arrive(ben);
        ben.Ask(Casting.ReplaceLineEndings(" "));
        const string near = "Vector3(168, 5, 160)";
        ben.WalkTo(near);
        ben.WaitUntil("fallen() ~= nil and fallen().entity:GetHitHeight(true) < 1.2 and player.sees('World/hud_panel/Marks/' .. fallen().id)");

        // If he is defeated on the way, he respawns on the green and tries again.
        ada.WaitUntil($"not {isDown}", () =>
        {
            ben.WalkTo(near);
            ben.Press("Digit5");
            ben.Press("F");
        });

        Assert.EndsWith("/1.50", ben.Ask("seconds"));
        // Repeated, since she can't eat while she is still getting up.
        ada.WaitUntil("player.reads('World/hero_panel/Buffs'):find 'Warmth' ~= nil", () => ada.Press("Q"));
        ada.SaveScreenshot("11 warmth");
        ada.Quit();
        ben.Quit();
    }
}
