/*
 * Drives running game clients through the title screen, the world, the vaults and lost
 * connections, mostly by sending Lua conditions as text and waiting until they hold. A test calls
 * ReachTitle and then Enter, which ends in Arrive; only after that is there a placed hero to ask
 * about. The tests share one SampleGame and so one server: a test that stops it must start it
 * again, and their players use different names. Lua globals such as isBack or start carry state
 * from one request to the next within a client.
 */
using Engine.Graphics;

namespace Play.Tests;

/// <summary>Players enter and leave the valley and the vaults, and reconnect after a connection loss.</summary>
public sealed class GameFlowTests(SampleGame game) : IClassFixture<SampleGame>
{
    private const string Cover = "Loading/loading_panel", Title = "Common/login_panel", Hud = "World/hud_panel";

    [Fact]
    public void Players_choose_unique_names_meet_chat_and_reconnect_after_a_server_restart()
    {
        using var ada = new RunningClient(game, "ada");
        ReachTitle(ada);
        ada.Press("F12");
        Assert.Equal("nil", ada.Ask("GameObject.Find('DebugTool')"));
        // The same lookup does find the gull, so the nil above means that the tool is absent, not
        // that the search fails for everything.
        Assert.NotEqual("nil", ada.Ask("GameObject.Find('gull')"));
        AssertValley(ada.SaveScreenshot("1 title"));
        ada.Click($"{Title}/Entrance/Enter");
        ada.Read($"{Title}/Notice/Text", "Tell us your name first.");
        Enter(ada, "Ada");

        // Names must be unique.
        using var ben = new RunningClient(game, "ben");
        ReachTitle(ben);
        ben.Click($"{Title}/Entrance/Name/Field");
        ben.Write("Ada");
        ben.Press("Return");
        ben.Read($"{Title}/Notice/Text", "Somebody of that name is in the valley already.");
        ben.SaveScreenshot("2 refused");
        // Nothing is clicked or cleared first, so the field must still have the focus, and the new
        // name must take the place of the refused one.
        ben.Write("Albert");
        ben.Press("Return");
        Arrive(ben);

        ada.Press("Return");
        ada.Write("Good morning!");
        ada.Press("Return");
        ben.WaitUntil("player.hears('Good morning!')");
        ada.WaitUntil("player.meets('Albert')");
        ada.SaveScreenshot("3 world");

        // The restarted server gives Albert the id that Ada had.
        game.StopServer();
        game.StartServer();
        // Ben returns first, because the order of the logins decides the ids: he must get the one
        // that was Ada's.
        foreach (var player in (RunningClient[])[ben, ada])
        {
            // The handler has to be in place before the click, or the event could pass unnoticed
            // and the wait below would run out.
            player.Ask("require('game.session').entered:Add(function() isBack = true end)");
            player.Click("Common/MessageBox/Panel/Grid/RButton");
            player.WaitUntil("isBack");
            player.Miss("World/notice_panel/Notice");
        }

        // The id was Ada's own before the restart, so both halves matter: Albert appears to her as
        // somebody else, and her hero still has a body.
        ada.WaitUntil("player.meets('Albert') and require('game.hero').body ~= nil");
        ada.Quit();
        ben.Quit();
    }

    [Fact]
    public void A_player_can_change_a_setting_leave_to_the_title_and_enter_again()
    {
        using var liv = new RunningClient(game, "liv");
        ReachTitle(liv);
        Enter(liv, "Liv");
        liv.Press("Escape");
        liv.See("Common/menu_panel");
        liv.SaveScreenshot("4 menu");
        liv.Click("Common/menu_panel/Panel/Settings");
        liv.Miss("Common/menu_panel/Panel");
        liv.Click("Common/settings_panel/Panel/FrameRate/Value");
        liv.SaveScreenshot("5 settings");
        // Closes only the settings. The menu must come back by itself, since its Leave button is
        // clicked next.
        liv.Press("Escape");
        liv.Click("Common/menu_panel/Panel/Leave");
        ReachTitle(liv);
        Assert.Equal("true", liv.Ask("require('core.settings').get('frameRate')"));

        // The session key of another server isn't sent to this one.
        liv.Ask("KX.Utility.PrefsUtil.SetString('VELMORA_SESSION', 'elsewhere:1 secret')");
        // Wraps the send function: a Login message is kept in a global for the check below, and
        // all messages still go on to the real function, without which the login would never reach
        // the server.
        liv.Ask("server = require('net.server'); send = server.send; server.send = function(name, message) if name == 'Login' then login = message end send(name, message) end");
        liv.Click($"{Title}/Entrance/Enter");
        Arrive(liv);
        // In Lua, joining nil to a string is an error, so tostring turns the missing key into
        // text. The name wasn't typed again, so this also shows that the title screen kept it.
        Assert.Equal("Liv nil", liv.Ask("login.name .. ' ' .. tostring(login.last_key)"));
        liv.Quit();
    }

    /// <summary>Also checks that the character editor and the tutorial leave the player in control.</summary>
    [Fact]
    public void A_new_player_is_guided_to_the_first_lantern_and_later_to_the_skill_book()
    {
        using var ian = new RunningClient(game, "ian", isNew: true);
        ReachTitle(ian);
        ian.Click($"{Title}/Entrance/Name/Field");
        ian.Write("Ian");
        ian.Press("Return");
        ian.See("World/mirror_panel");
        ian.Miss(Cover);
        // Sets isRead to true only if the words are spoken while the loading screen is hidden. The
        // handler is added before Done is clicked, so that it can't miss them.
        ian.Ask($"require('game.actor').spoke:Add(function(_, text) if text:find 'Light them' then isRead = not player.sees('{Cover}') end end)");
        ian.Click("World/mirror_panel/Done");
        Arrive(ian);
        ian.SaveScreenshot("0 newcomer");
        ian.WaitUntil("isRead");

        // Running straight ahead leads to the first lantern.
        ian.HoldKeyUntil("W", RunningClient.Offers("Light the lantern"));

        // If he runs past it, the guide moth waits beside him until he looks back.
        ian.WalkTo("Vector3(150.4, 3, 113)");
        ian.WaitUntil("Vector3.Distance(GameObject.Find('moth').Transform.Position, require('game.hero').place()) < 3.6");
        ian.WaitUntil("not require('game.hero').body.entity:Moving()");
        // Turns the camera by script so that he looks back. Until then the moth stayed within 3.6
        // units of him; now it must go to the first lamp.
        ian.Ask("require('game.hero').body.entity:SetCameraPosition({ y = 180 }, true)");
        ian.WaitUntil("Vector3.Distance(GameObject.Find('moth').Transform.Position, require('game.lanterns').lamp(require('cfg.evening').lanterns[1].id)) < 1");
        ian.WalkTo("Vector3(150.4, 3, 107.6)");
        ian.ReadPrompt("Light the lantern");
        ian.Press("F");
        ian.WaitForNotification("1 of 6 lanterns burns");

        // Jumps ahead in the tutorial by changing what counts as learned, so no fight has to be
        // played before the guide points to the book.
        ian.Ask("require('core.settings').set('learned', 'fight')");
        ian.See("World/guide_panel/Ring");
        // Remembers the place in a global. Getting more than 2 units away from it while the guide
        // is shown proves that the guide doesn't block the keys.
        ian.Ask("start = require('game.hero').place()");
        ian.HoldKeyUntil("W", "Vector3.Distance(require('game.hero').place(), start) > 2");
        ian.Press("K");
        ian.See("Common/book_panel");
        ian.Miss("World/guide_panel");
        ian.Quit();
    }

    /// <summary>The stream isn't part of the navigation mesh, so no path begins there.</summary>
    [Fact]
    public void A_click_on_the_ground_moves_the_hero_out_of_a_stream_and_a_teleport_cancels_the_movement()
    {
        using var kai = new RunningClient(game, "kai");
        ReachTitle(kai);
        Enter(kai, "Kai");
        // A Lua expression, not a number: the client works it out anew at each use, from wherever
        // the hero is then.
        const string fromStart = "Vector3.Distance(require('game.hero').place(), Vector3(139, 1, 102))";
        Teleport("x = 139, y = 1, z = 102, yaw = 0");
        // The target is about 10.2 units from the start (2, 0.6 and 10 along the axes), so he
        // can't come within 1 unit of it without really moving.
        kai.ClickGround("Vector3(141, 1.6, 112)");
        kai.WaitUntil("Vector3.Distance(require('game.hero').place(), Vector3(141, 1.6, 112)) < 1");

        Teleport("x = 139, y = 1, z = 102, yaw = 0");
        kai.ClickGround("Vector3(141, 1.6, 112)");
        // He must be under way before the teleport, or there would be no movement to cancel.
        kai.WaitUntil($"{fromStart} > 0.3");
        Teleport("x = 139, y = 1, z = 102, yaw = 0");
        Assert.InRange(kai.Measure(fromStart), 0, 0.1);
        kai.Quit();

        // Takes the inside of a Lua table; the doubled braces become the literal ones around it.
        // The 20 frames give a movement that wasn't cancelled time to carry him off again, which
        // the check of 0 to 0.1 would then notice.
        void Teleport(string place)
        {
            kai.Ask($"require('game.hero').teleport {{ {place} }}");
            kai.WaitFrames(20);
        }
    }

    [Fact]
    public void A_second_jump_in_mid_air_opens_the_wings_and_the_camera_looks_ahead_again_after_a_dive()
    {
        using var fay = new RunningClient(game, "fay");
        ReachTitle(fay);
        Enter(fay, "Fay");
        // The pitch is brought into the range from -180 to 180: 350 becomes 530 % 360 - 180 = -10,
        // while 20 stays 20. Without that, an angle of 350 would pass as a steep dive.
        const string hero = "require('game.hero').body.entity", pitch = $"(({hero}:GetCameraRatationAngle().X + 180) % 360 - 180)";
        // The second jump comes from a script: on a busy machine, the first one would be over before the key is pressed again.
        fay.Ask($"ground = {hero}:GetClientPos().Y; OnFrame:Add(function() if {hero}:IsJumping() and {hero}:GetClientPos().Y > ground + 0.6 then require('game.hero').jump() end end)");
        // A jump gets its second one only if some frame sees the hero more than 0.6 above the
        // ground, so Space is pressed again for as long as the wings are closed.
        fay.WaitUntil($"{hero}.isFly", () => fay.Press("Space"));
        fay.HoldKeyUntil("W", $"{pitch} > 20");
        fay.WaitUntil($"not {hero}.isFly and {pitch} < 12");
        fay.Quit();
    }

    [Fact]
    public void After_a_lost_connection_the_player_can_return_to_the_title_and_log_in_again()
    {
        using var eve = new RunningClient(game, "eve");
        ReachTitle(eve);
        Enter(eve, "Eve");
        game.StopServer();
        eve.Read("Common/MessageBox/Panel/Title/TitleBG/TitleLabel", "Cut off");
        eve.SaveScreenshot("6 cut off");
        eve.Click("Common/MessageBox/Panel/Grid/LButton");
        // The list of servers must be filled although the game server is down, since ReachTitle
        // waits for it.
        ReachTitle(eve);
        eve.Click($"{Title}/Entrance/Enter");
        eve.See($"{Title}/Notice");
        eve.SaveScreenshot("7 no server");

        game.StartServer();
        eve.Click($"{Title}/Entrance/Enter");
        Arrive(eve);
        eve.Quit();
    }

    [Fact]
    public void Stairs_lead_out_of_the_vaults_and_a_defeated_player_can_fight_the_boss_again_after_a_reconnect()
    {
        using var ida = new RunningClient(game, "ida");
        ReachTitle(ida);
        Enter(ida, "Ida");
        // Replaces the check in this client, so that the way into the vaults doesn't depend on the
        // state of the evening.
        ida.Ask("require('game.evening').isOpen = function() return true end");
        ida.LeaveSceneAt(93, 27, 205.5f);
        ida.Miss(Cover);
        ida.SaveScreenshot("8 vaults");
        ida.Press("Escape");
        ida.Click("Common/menu_panel/Panel/Resume");

        // The stairs to the exit are behind her.
        ida.HoldKeyUntil("S", "require('scene.scenes').name == 'world'");
        Arrive(ida);
        // The spot where she went in, (93, 27, 205.5), is 6.5 units from this point, so a hero
        // left standing there would fail the test.
        Assert.InRange(ida.Measure("Vector3.Distance(require('game.hero').place(), Vector3(99, 25, 204))"), 0, 4);

        // A player who loses the connection while defeated by the boss can fight it again after reconnecting.
        const string hero = "require('game.hero').body", health = "World/hero_panel/Hero/Left";
        ida.LeaveSceneAt(93, 27, 205.5f);
        ida.Read(health, "200 / 200");
        ida.Ask("hall = GameObject.Find(\"Keeper's hall\").Transform.Position; require('game.hero').teleport({ x = hall.X, y = 0, z = hall.Z, yaw = 270 })");
        ida.WaitUntil("require('game.cutscenes').isOn");
        ida.Press("Escape");
        ida.WaitUntil($"{hero}.isDown");
        game.StopServer();
        // The client must notice the loss before the server comes back; the button that reconnects
        // is in this box.
        ida.See("Common/MessageBox");
        game.StartServer();
        ida.Click("Common/MessageBox/Panel/Grid/RButton");
        ida.WaitUntil($"not {hero}.isDown");
        // Health was full on entering, so a loss after the return is taken as the sign that the
        // fight goes on.
        ida.WaitUntil($"{hero}.health < {hero}.mostHealth");
        Assert.Equal("vaults", ida.Ask("require('scene.scenes').name"));
        ida.Quit();
    }

    /// <summary>Waits until the player can log in.</summary>
    internal static void ReachTitle(RunningClient player)
    {
        player.See(Title);
        player.Miss(Cover);
        // The panel may show before the scene is ready and the servers are listed, and a login
        // needs one of those servers.
        player.WaitUntil("require('scene.scenes').isReady and #require('game.account').servers > 0");
    }

    /// <summary>
    /// Needs the title screen as ReachTitle leaves it. It returns only once the hero is placed, so
    /// callers can use him at once.
    /// </summary>
    internal static void Enter(RunningClient player, string name)
    {
        player.Click($"{Title}/Entrance/Name/Field");
        player.Write(name);
        player.Click($"{Title}/Entrance/Enter");
        Arrive(player);
    }

    /// <summary>Waits until the player sees the world, and the server has placed the hero. It may do so after the loading screen.</summary>
    internal static void Arrive(RunningClient player)
    {
        player.See(Hud);
        player.Miss(Cover);
        // The body can exist before the server has placed it; its id is 0 until then.
        player.WaitUntil("require('game.hero').body ~= nil and require('game.hero').body.id ~= 0");
    }

    /// <summary>Asserts three colours in a screenshot of the title screen: blue sky, sandy road, red roof.</summary>
    private static void AssertValley(string file)
    {
        var picture = Texture2D.Decode(File.ReadAllBytes(file))!;
        // y counts from the bottom edge: the sky is at 365, the road at 10. A centre must be at
        // least 12 pixels from the sides and 4 from the top and bottom, or the area would leave
        // the picture.
        Color sky = Average(200, 365), road = Average(200, 10), roof = Average(464, 208);
        Assert.True(sky.B > sky.G && sky.G > sky.R, $"sky {sky}");
        Assert.True(road.R > road.G && road.G > road.B, $"road {road}");
        // Red must clearly lead here: with a green of 0.3, it has to exceed 0.42.
        Assert.True(roof.R > roof.G * 1.4f && roof.R > roof.B * 1.4f, $"roof {roof}");

        // Returns the mean colour of an area, since a gull may fly past a single pixel.
        Color Average(int x, int y)
        {
            var sum = Vector4.Zero;
            // One index runs through 25 columns and 9 rows: i = 0 reads (x - 12, y - 4), i = 26
            // reads (x - 11, y - 3), and i = 224 reads (x + 12, y + 4).
            for (int i = 0; i < 25 * 9; i++) sum += picture.GetPixel(x - 12 + (i % 25), y - 4 + (i / 25));
            return (Color)(sum / (25 * 9));
        }
    }
}
