/*
 * Drives two real clients through Lua queries and simulated input, with a generated recording as
 * the voice of one. The inner using block ends the first client before another starts under the
 * same name, while the second player stays connected throughout. The restarted client must show
 * the earlier messages and the reduced bread count, and then receive a new message.
 */
using System.Runtime.InteropServices;

namespace Play.Tests;

/// <summary>Two players chat by text and voice. One of them restarts the client and still sees the messages.</summary>
public sealed class ChatTests(SampleGame game) : IClassFixture<SampleGame>
{
    private const string Bread = "require('game.bag').count 'honey_bread'";

    [Fact]
    public void Text_and_voice_messages_reach_others_and_a_client_restart_keeps_chat_and_inventory()
    {
        string words = Path.Combine(game.CreateFolder("ada"), "words.raw");
        // Writes 2,646,000 samples of a sine wave as raw 16-bit values. The amplitude of 9000
        // stays well within the range of short, so the cast can't overflow.
        File.WriteAllBytes(words, MemoryMarshal.AsBytes<short>([.. Enumerable.Range(0, 44100 * 60).Select(static i => (short)(9000 * Math.Sin(i * 0.06)))]).ToArray());
        using var ben = new RunningClient(game, "ben");
        using (var ada = new RunningClient(game, "ada", words))
        {
            foreach (var (player, name) in new[] { (ada, "Ada"), (ben, "Ben") })
            {
                GameFlowTests.ReachTitle(player);
                GameFlowTests.Enter(player, name);
            }

            Say(ada, "<size=99>:heart: [amber]");
            ben.WaitUntil("player.hears('thing:2')");
            // The size tag must not appear as typed. "or nil" turns a result of false into nil, so
            // that one comparison covers both.
            Assert.Equal("nil", ben.Ask("player.hears('<size=99>') or nil"));
            ada.Ask("InputFeed.Press(Key.V)");
            // The nil check comes first because Lua would fail on subtracting nil. The key stays
            // down for more than a second, so that there is something to send.
            ada.WaitUntil("require('game.voice').since ~= nil and Time.RealTime - require('game.voice').since > 1");
            ada.Ask("InputFeed.Release(Key.V)");
            ben.WaitUntil("player.hears('<a=voice>')");
            ben.Ask("require('game.voice').togglePlayback(require('game.chat').lines[2].voice)");
            ben.WaitUntil("KX.AppFacade.voiceManager:checkFileExits(require('game.chat').lines[2].voice)");
            ben.SaveScreenshot("chat");

            // Away from her spawn point: otherwise she would pick the bread up again after the restart.
            ada.Ask("start = require('game.hero').place()");
            // The variable "start" is a Lua global, which is why this separate query can still
            // read it.
            ada.HoldKeyUntil("W", "Vector3.Distance(require('game.hero').place(), start) > 6");
            ada.Ask("require('game.bag').layDown(require('game.combat_config').items.honey_bread, 2)");
            // Waits for the new count before the kill, since the same count is expected after the
            // restart.
            ada.WaitUntil($"{Bread} == 1");
            ada.Kill();
        }

        // After the crash of her client, the server still knows her.
        using var again = new RunningClient(game, "ada");
        GameFlowTests.ReachTitle(again);
        again.Click("Common/login_panel/Entrance/Enter");
        GameFlowTests.Arrive(again);
        again.WaitUntil($"{Bread} == 1");
        again.Press("Return");
        again.WaitUntil("player.hears('thing:2') and player.hears('<a=voice>')");
        Say(ben, "There you are!");
        again.WaitUntil("player.hears('There you are!')");
        again.SaveScreenshot("chat again");
        again.Quit();
        ben.Quit();
    }

    /// <summary>
    /// Sends a chat message: the first Return has to precede the typing, and the second submits the
    /// text.
    /// </summary>
    private static void Say(RunningClient player, string text)
    {
        player.Press("Return");
        player.Write(text);
        player.Press("Return");
    }
}
