/*
 * Tests the login from the scripts' side: Lua commands call the game manager, and Hear returns the
 * names of the messages that came back, in order. JSON files written into the game's folder decide
 * which users, servers, notices and queues the local service offers. Two tests replace the static
 * Vantkit.Adapter with one that never answers, to provoke timeouts or to send the answers
 * themselves in a chosen order, and must put the old one back afterwards.
 */
using System.Text.Json;
using Client.Tests.Update;
using Engine.Graphics;
using KX.Const;
using KX.Manager;
using KX.Utility;
using Nimbrel.Vantkit;
using VantkitVelmora;
using static Nimbrel.Vantkit.VantkitMethodNameID;

namespace Client.Tests.Services;

public sealed class LoginTests : IDisposable
{
    private const string LogInAsAda = "KX.AppFacade.gameManager:OnLoginByPlatform('Guest', 'Ada')";
    private const string LogInAsBen = "KX.AppFacade.gameManager:OnLoginByPlatform('Guest', 'Ben')";
    private const string LogInAgain = "KX.AppFacade.gameManager:OnLoginByPlatform('Auto')";
    private const string LogOut = "KX.AppFacade.gameManager:OnLogoutByPlatform()";

    private readonly ServedGame game = new();

    /// <summary>
    /// Login data is kept in static members such as GameManager.openId, so each test logs out while
    /// its game still runs. Messages the test did not read are skipped one by one until the logout
    /// is reported.
    /// </summary>
    public void Dispose()
    {
        game.Run(LogOut);
        TemporaryGame.RunUntil(() => game.Hear(1).Contains("SDK_LOGOUT_SUCCESS"));
        game.Dispose();
    }

    [Fact]
    public void After_a_login_scripts_get_notices_servers_and_queue_positions_and_no_token_is_logged()
    {
        game.Write("notices.json", """
            { "notice_list": [ { "notice_id": 7, "notice_text_obj": { "notice_title": "News" }, "notice_pic_list": [ { "pic_url": "a" }, { "pic_url": "b" } ] }, { "notice_id": 8, "notice_group": "ZoffaGroup" } ] }
            """);
        // The entry without a parent becomes the node, the other two its servers. Brook has the
        // port in its address; Six has an IPv6 address, where a colon can't mark the port, and
        // takes it from attr1. The expected values below show "New" read as 4 and "Heavy" as 16.
        game.Write("directory.json", """
            { "1": [
              { "id": 1, "name": "Valley", "attr2": 3 },
              { "id": 11, "parent": 1, "name": "Brook", "url": "127.0.0.1:7350", "tag": "New" },
              { "id": 12, "parent": 1, "name": "Six", "url": "::1", "attr1": 7351, "flag": "Heavy" } ] }
            """);
        // Two places in the queue lead to two position messages before the finish.
        game.Write("queue.json", """{ "length": 2, "seconds_each": 0.01 }""");

        game.Run(LogInAsAda);
        Assert.Equal("SDK_VANTKIT_NOTICE_DATA SDK_LOGIN_SUCCESS SDK_VANTKIT_Dir_SUCCESS", game.Hear(3));
        using var answer = JsonDocument.Parse((string)game.Run("return kx.bodies.SDK_LOGIN_SUCCESS")!);
        string token = answer.RootElement.GetProperty("Token").GetString()!;
        Assert.Equal(("100001", "Ada", 3, 9999), (GameManager.openId, PUtil.vantkit_user_name, PUtil.vantkitRegChannel, PUtil.vantkit_install_channel));
        Assert.Equal("News b", game.Run("local notice = KX.Utility.PUtil.vantkitNoticeDatas[1] return notice.textInfo.noticeTitle .. ' ' .. notice.picUrlList[2].noticePicUrl"));
        Assert.Equal("Valley Brook 127.0.0.1:7350 4 Six ::1 7351 16", game.Run("""
            local servers = KX.Utility.PUtil.serverLeafList[1]
            local a, b = servers[1], servers[2]
            return ("%s %s %s:%d %d %s %s %d %d"):format(KX.Utility.PUtil.serverNodelist[1].name, a.name, a.ip, a.port, a.tag, b.name, b.ip, b.port, b.state)
            """));

        game.Run("KX.AppFacade.gameManager:JoinQueueServer('11', '')");
        Assert.Equal("SDK_QUEUE_SERVER_DATA SDK_QUEUE_SERVER_DATA SDK_QUEUE_SERVER_FINISH", game.Hear(3));
        // The body is that of the latest message, with position 1. At 0.01 seconds per place the
        // estimate is still given as 1, not 0.
        Assert.Equal("""{"curPosition":1,"estimatedTime":1}""", game.Run("return kx.bodies.SDK_QUEUE_SERVER_DATA"));
        using var pass = JsonDocument.Parse((string)game.Run("return kx.bodies.SDK_QUEUE_SERVER_FINISH")!);
        Assert.Equal("11", pass.RootElement.GetProperty("zoneid").GetString());

        // Collects the log and all files in the lasting folder and its subfolders, so the tokens
        // may not appear in the stored account either.
        string written = game.LogText + string.Concat(Directory.EnumerateFiles(Folders.Lasting, "*", SearchOption.AllDirectories).Select(File.ReadAllText));
        // Shows that the answer to the login was in fact logged; otherwise the next checks would
        // also pass with an empty log.
        Assert.Contains("OnLoginRet", written);
        Assert.DoesNotContain(token, written);
        Assert.DoesNotContain(pass.RootElement.GetProperty("queueToken").GetString()!, written);
    }

    [Fact]
    public void Automatic_login_works_until_the_logout_or_the_expiry_of_the_token()
    {
        game.Run(LogInAsAda);
        Assert.Equal("SDK_VANTKIT_NOTICE_DATA SDK_LOGIN_SUCCESS", game.Hear(2));
        game.Run(LogInAgain);
        // An automatic login reports its success before the notices, the other way round than a
        // login by name.
        Assert.Equal("SDK_LOGIN_SUCCESS SDK_VANTKIT_NOTICE_DATA", game.Hear(2));
        game.Run(LogOut);
        Assert.Equal("SDK_LOGOUT_SUCCESS", game.Hear(1));
        game.Run(LogInAgain);
        Assert.Equal("SDK_AUTOLOGIN_FAIL", game.Hear(1));

        // With a lifetime of zero the new token has expired by the time of the next automatic
        // login.
        game.Write("users.json", """{ "token_lifetime": 0, "channels": { "Guest": 3 } }""");
        game.Run(LogInAsAda);
        game.Hear(2);
        game.Run(LogInAgain);
        Assert.Equal("SDK_AUTOLOGIN_FAIL", game.Hear(1));
        // The failed attempt does not wipe the data of the last login.
        Assert.Equal("Ada", VantkitModulManager.Instance.mVantkitLogin.mLoginRet!.UserName);
    }

    [Fact]
    public void Automatic_login_fails_and_logs_an_error_if_the_stored_account_is_damaged()
    {
        game.Run(LogInAsAda);
        game.Hear(2);
        // The account is stored after the login has been reported.
        string account = Path.Combine(Folders.Lasting, "account.json");
        TemporaryGame.RunUntil(() => File.Exists(account));
        // This is valid JSON, so parsing succeeds but gives no account. The reader has to treat
        // that as an error too.
        File.WriteAllText(account, "null");
        game.Run(LogInAgain);
        Assert.Equal("SDK_AUTOLOGIN_FAIL", game.Hear(1));
        Assert.Contains("account.json can't be read", game.LogText);
    }

    [Fact]
    public void A_refused_login_and_a_login_timeout_are_reported()
    {
        game.Run("KX.AppFacade.gameManager:OnLoginByPlatform('Guest', 'Mallory')");
        // The notices arrive even though the login is refused.
        Assert.Equal("SDK_VANTKIT_NOTICE_DATA SDK_EMPOWER_FAIL", game.Hear(2));

        var kit = Vantkit.Adapter;
        Vantkit.Adapter = new SilentKit();
        // With an adapter that gives no answers, only the timeout can end a login. The short
        // patience keeps the test quick.
        ClientSettings.Current = ClientSettings.Current with { LoginPatience = 0.2 };
        try
        {
            game.Run(LogInAsAda);
            Assert.Equal("SDK_EMPOWER_FAIL", game.Hear(1));
            game.Run(LogInAgain);
            // The same timeout is reported under another name when the login was automatic.
            Assert.Equal("SDK_AUTOLOGIN_FAIL", game.Hear(1));
        }
        finally
        {
            Vantkit.Adapter = kit;
        }
    }

    [Fact]
    public void A_login_is_not_completed_by_the_answer_to_an_earlier_automatic_or_cancelled_login()
    {
        // Puts the real account scripts where the game's require finds them, which has to happen
        // before the first script asks for them.
        foreach (string script in (ReadOnlySpan<string>)["core/messages.lua", "game/account.lua"])
        {
            string copy = Path.Combine(Folders.Lasting, "STAB/lua", script);
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(Path.Combine(AppContext.BaseDirectory, "../../../../game/scripts", script), copy);
        }

        // Each message goes to the account script first and is remembered second. In the lists
        // below, the result of a login therefore stands before the message that caused it.
        game.Run("""
            local account, messages, remember = require "game.account", require "core.messages", kx.onMessageOld
            account.start()
            function kx.onMessageOld(name, body)
              messages.deliver(name, body)
              remember(name, body)
            end
            function kx.logIn(name)
              account.login(name, function() remember(name .. " is in") end, function() remember(name .. " is refused") end)
            end
            """);
        var kit = Vantkit.Adapter;
        Vantkit.Adapter = new SilentKit();
        try
        {
            game.Run("require 'game.account'.requestServers() kx.logIn 'Ada'");
            // This answers the automatic login that was started before Ada's. It must leave no
            // trace: the two messages heard next are Ada's refusal and its cause.
            Answer(VANTKIT_LOGIN_AUTOLOGIN, isAccepted: true);
            Answer(VANTKIT_LOGIN_LOGIN, isAccepted: false);
            Assert.Equal("Ada is refused SDK_EMPOWER_FAIL", game.Hear(2));

            game.Run("kx.logIn 'Ada' require 'game.account'.cancelLogin() kx.logIn 'Ben'");
            // The refusal still belongs to Ada's cancelled login. Its message is passed on, but
            // Ben must not be told that he is refused; the second answer is his.
            Answer(VANTKIT_LOGIN_LOGIN, isAccepted: false);
            Answer(VANTKIT_LOGIN_LOGIN, isAccepted: true);
            Assert.Equal("SDK_EMPOWER_FAIL Ben is in SDK_LOGIN_SUCCESS", game.Hear(3));

            // Nor is a completed login replaced by a late answer.
            game.Run("require 'game.account'.requestServers() kx.logIn 'Ada'");
            Answer(VANTKIT_LOGIN_LOGIN, isAccepted: true);
            Answer(VANTKIT_LOGIN_AUTOLOGIN, isAccepted: true);
            Answer(VANTKIT_LOGIN_AUTOLOGIN, isAccepted: false);
            Answer(VANTKIT_LOGIN_LOGOUT, isAccepted: true);
            // Neither late answer to the automatic login shows up between the login and the
            // logout.
            Assert.Equal("Ada is in SDK_LOGIN_SUCCESS SDK_LOGOUT_SUCCESS", game.Hear(3));

            // But a launch with the account of another application starts a new automatic login.
            VantkitMessageCenter.OnVantkitRet(VANTKIT_LOGIN_WAKEUP, $$"""{ "methodNameID": {{VANTKIT_LOGIN_WAKEUP}}, "retCode": {{VantkitError.LOGIN_URL_USER_LOGIN}} }""");
            Answer(VANTKIT_LOGIN_AUTOLOGIN, isAccepted: true);
            Assert.Equal("SDK_LOGIN_SUCCESS", game.Hear(1));
        }
        finally
        {
            Vantkit.Adapter = kit;
        }

        // Plays the part of the kit by sending the response to the given method. A refusal differs
        // from an acceptance only in its openid.
        static void Answer(int id, bool isAccepted) => VantkitMessageCenter.OnVantkitRet(
            id, $$"""{ "methodNameID": {{id}}, "channel": "Guest", "channelid": 3, "openid": "{{(isAccepted ? "1" : "")}}", "token": "a" }""");
    }

    [Fact]
    public void A_login_never_shows_the_avatar_image_of_the_previous_account()
    {
        using var site = new FaultyUpdateServer(Directory.CreateDirectory(Path.Combine(Folders.Lasting, "site")).FullName);
        File.WriteAllBytes(Path.Combine(Folders.Lasting, "site", "ada.png"), new Texture2D(3, 2).EncodePng());
        // Only Ada has a picture, so after Ben's login there is nothing that could replace hers;
        // it has to be cleared.
        game.Write("users.json", $$"""{ "token_lifetime": 9, "channels": { "Guest": 3 }, "users": [ { "user_name": "Ada", "picture_url": "{{site.Address}}ada.png" } ] }""");
        game.Run(LogInAsAda);
        Assert.True(TemporaryGame.RunUntil(static () => PUtil.vantkit_pitcute));
        game.Run(LogInAsBen);
        Assert.True(TemporaryGame.RunUntil(static () => PUtil.vantkit_user_name == "Ben"));
        Assert.Null(PUtil.vantkit_pitcute);

        // Nor if the image arrives late.
        site.Faults["ada.png"] = FaultyUpdateServer.Fault.Slow;
        game.Run(LogInAsAda);
        // The second request shows that the image is fetched again for the new login. Ben logs in
        // while the slow answer is still on its way.
        Assert.True(TemporaryGame.RunUntil(() => site.Requests.Count == 2));
        game.Run(LogInAsBen);
        // Gives the late image time to arrive. Checked at once, the picture would be null even if
        // the late one were accepted.
        double end = Time.RealTime + 0.6;
        Assert.True(TemporaryGame.RunUntil(() => Time.RealTime > end));
        Assert.Null(PUtil.vantkit_pitcute);
    }

    [Fact]
    public void The_server_directory_is_queried_until_it_has_servers()
    {
        game.Run(LogInAsAda);
        game.Hear(2);
        // Until now the directory had no servers, and none were reported after the login. No
        // script asks again, so the client must have repeated the query by itself.
        game.Write("directory.json", """{ "1": [ { "id": 11, "parent": 1, "name": "Brook", "url": "127.0.0.1:7350" } ] }""");
        Assert.Equal("SDK_VANTKIT_Dir_SUCCESS", game.Hear(1));
        Assert.Equal("Brook", PUtil.serverLeafList[1].Single().name);
    }

    [Fact]
    public void Images_can_be_shared_only_if_the_login_channel_supports_friends()
    {
        game.Write("users.json", """{ "token_lifetime": 9, "channels": { "Guest": 3, "Zoffa": 2 } }""");
        const string share = "KX.AppFacade.gameManager:ShareOrSendPicture(1, 'friend', 'a.png', 'title', 'words')";
        game.Run(LogInAsAda);
        game.Hear(2);
        game.Run(share);
        Assert.DoesNotContain("Share infoJson", game.LogText);

        game.Run("KX.AppFacade.gameManager:OnLoginByPlatform('Zoffa', 'Ada')");
        // The area changes to 2, the number of the Zoffa channel in users.json, once the second
        // login has taken effect. Sharing earlier would still be judged by the Guest login.
        Assert.True(TemporaryGame.RunUntil(static () => GameManager.GetAreaId() == 2));
        game.Run(share);
        Assert.Contains("""Share infoJson={"type":10002,"user":"friend","title":"title","desc":"words","imagePath":"a.png"} channel=Zoffa""", game.LogText);
    }

    /// <summary>
    /// Ignores each call and drops the callback, so a login started with it gets no answer except
    /// those a test sends through VantkitMessageCenter.
    /// </summary>
    private sealed class SilentKit : IVantkitAdapter
    {
        public object? Call(string export, params object?[] arguments) => null;

        public void setHostCallback(Func<int, string, string> callback)
        {
        }
    }
}
