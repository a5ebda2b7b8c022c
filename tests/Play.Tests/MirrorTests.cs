namespace Play.Tests;

/// <summary>Players change their appearance in the character editor.</summary>
public sealed class MirrorTests(SampleGame game) : IClassFixture<SampleGame>
{
    [Fact]
    public void The_character_editor_can_be_opened_at_any_time_and_others_see_its_changes()
    {
        using var ada = new RunningClient(game, "ada");
        using var ben = new RunningClient(game, "ben");
        GameFlowTests.ReachTitle(ada);
        GameFlowTests.Enter(ada, "Ada");

        // The server accepts his login while he is in the editor.
        GameFlowTests.ReachTitle(ben);
        ben.Click("Common/login_panel/Corner/Mirror");
        ben.WaitUntil("require('game.mirror').slot ~= nil");
        ben.Ask("require('game.session').login('Ben', require('game.account').servers[1])");
        GameFlowTests.Arrive(ben);

        ada.Press("M");
        ada.WaitUntil("require('game.mirror').slot ~= nil");

        // Several quick changes: the last option counts, and other players don't see those before.
        for (int i = 0; i < 9; i++) ada.Press("Right");
        ada.Press("Down");
        ada.Press("Left");
        ada.WaitUntil("GameObject.Find('ModelRoot').Transform:Find('111_3_head') ~= nil");
        ada.SaveScreenshot("11 mirror");
        ada.Press("Return");
        ben.WaitUntil("(function() for _, body in pairs(require('game.actor').all) do if body.name == 'Ada' then return body.modelInfo.head == 3 and body.modelInfo.body == 3 end end end)()");

        // Messages that arrive after he has left the world must be ignored.
        ben.Ask("local session = require('game.session') session.leaveWorld() session.enterWorld('VILLAGE_GREEN') require('game.mirror').open()");
        ben.WaitUntil("require('game.mirror').slot ~= nil");
        Assert.DoesNotContain("LuaException", ben.Log);
        Assert.DoesNotContain("LuaException", ada.Log);
        ada.Quit();
        ben.Quit();
    }

    [Fact]
    public void The_loading_screen_covers_the_scene_change_when_the_character_editor_closes_and_then_disappears()
    {
        using var mia = new RunningClient(game, "mia");
        GameFlowTests.ReachTitle(mia);
        GameFlowTests.Enter(mia, "Mia");

        // Closing the editor as soon as it is ready must not show any scene while it is loading.
        mia.Ask("""
            local scenes, mirror = require('scene.scenes'), require('game.mirror')
            isBare = false
            mirror.open()
            function turnRound()
              if scenes.isReady then
                if scenes.name == 'mirror' then mirror.close() end
                return
              end
              local cover = GameObject.Find('UICanvas').Transform:Find('Loading/loading_panel')
              local group = cover and cover:GetComponent(CanvasGroup)
              if not cover or group and group.Alpha < 1 then isBare = true end
            end
            OnFrame:Add(turnRound)
            """.ReplaceLineEndings(" "));
        mia.WaitUntil("require('scene.scenes').name == 'world' and require('scene.scenes').isReady");
        Assert.Equal("false", mia.Ask("isBare"));

        // A cutscene that begins during the change hides the interface. Afterwards, the loading screen must be gone.
        mia.Ask("OnFrame:Remove(turnRound)");
        foreach (string moment in (ReadOnlySpan<string>)["leaving", "ready"])
        {
            mia.Ask("require('game.mirror').open()");
            mia.WaitUntil("require('scene.scenes').name == 'mirror' and not require('ui.loading_panel').isOpen");
            mia.Ask($"local moment = require('scene.scenes').{moment} local function hide() moment:Remove(hide) KX.AppFacade.uiManager:HideAllUI() end moment:Add(hide) require('game.mirror').close()");
            mia.WaitUntil("require('scene.scenes').name == 'world' and require('scene.scenes').isReady and require('game.hero').body.id ~= 0");
            mia.Ask("KX.AppFacade.uiManager:RestoreAllUI()");
            mia.WaitUntil("not require('ui.loading_panel').isOpen");
        }

        // Entities play their special idle animations again, which are off in the editor.
        mia.Ask("OnFrame:Add(function() hasIdled = hasIdled or require('game.hero').body.entity.animator:GetFloat('speIdle') > 0 end)");
        mia.Ask("Time.TimeScale = 5");
        mia.WaitUntil("hasIdled");
        Assert.DoesNotContain("LuaException", mia.Log);
        mia.Quit();
    }
}
