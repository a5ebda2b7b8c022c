/*
 * Tests the local account, crash and cloud kits. Most tests pass JSON to VantkitMessageCenter,
 * either with a method number or as text that contains the number, and check the typed events, the
 * stored results or the messages that reach the scripts. Others check crash reports, the
 * conversion of JSON records and configuration values, and one calls the operations of the kit
 * through reflection.
 */
using System.Reflection;
using System.Text;
using System.Text.RegularExpressions;
using KX;
using Nimbrel;
using Nimbrel.Local;
using Nimbrel.Vantkit;

namespace Client.Tests.Services;

public sealed class KitTests : IDisposable
{
    private readonly ServedGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Account_kit_responses_are_processed_in_order_one_per_frame()
    {
        var heard = new List<int>();
        void Hear(VantkitBaseRet ret) => heard.Add(ret.MethodNameId);
        VantkitFriend.FriendRetEvent += Hear;
        try
        {
            // The first response comes from another thread. Join makes sure that it is queued
            // before the next ones, and its event is still raised only when a frame runs.
            var kit = new Thread(static () => VantkitMessageCenter.OnVantkitRet(211, """{"methodNameID":211}"""));
            kit.Start();
            kit.Join();
            // A response without a usable number. It takes up the second frame but raises no
            // event, which is why the list does not grow there.
            VantkitMessageCenter.OnVantkitRet(214, """{"methodNameID":null}""");
            // The text form is Base64 of the number, a separator and the JSON. The separator
            // occurs again inside the message, so only the first one may split the text, and the
            // number in the JSON may be a string.
            VantkitMessageCenter.OnVantkitMessage(Convert.ToBase64String(Encoding.UTF8.GetBytes("""212@&@{"methodNameID":"212","retMsg":"a@&@b"}""")));
            VantkitMessageCenter.OnVantkitMessage("no message");
            Assert.Empty(heard);
            GameLoop.RunFrame(0.02);
            Assert.Equal([211], heard);
            GameLoop.RunFrame(0.02);
            Assert.Equal([211], heard);
            GameLoop.RunFrame(0.02);
            Assert.Equal([211, 212], heard);
        }
        finally
        {
            // The event is static, so a handler left behind would also hear the responses of other
            // tests.
            VantkitFriend.FriendRetEvent -= Hear;
        }
    }

    [Fact]
    public void The_cloud_kit_logs_no_messages_below_the_minimum_severity()
    {
        var (kit, lines) = (new LocalCloudKit(), new List<string>());
        kit.nimbrel_setCorvaleLogger((_, text) => lines.Add(text));
        kit.nimbrel_setLogLevel((int)LogPriority.Error);
        // The same call is made at both levels: it writes one line, which is hidden at Error and
        // appears at Info.
        kit.nimbrel_init([]);
        Assert.Empty(lines);
        kit.nimbrel_setLogLevel((int)LogPriority.Info);
        kit.nimbrel_init([]);
        Assert.Single(lines);
    }

    [Fact]
    public void When_a_launch_by_another_application_requires_a_new_login_a_logout_event_is_raised_and_the_launch_data_kept()
    {
        VantkitMessageCenter.OnWakeLogin("""119@&@{"methodNameID":119,"retCode":1012,"openid":"a@&@b"}""");
        Assert.Equal("SDK_LOGOUT_SUCCESS", game.Hear(1));
        Assert.Equal("a@&@b", VantkitLogin.GetWakeUpLoginRet()!.OpenId);
        VantkitLogin.ClearWakeUpLoginRet();
        Assert.Null(VantkitLogin.GetWakeUpLoginRet());
    }

    [Fact]
    public void Scripts_receive_the_last_data_of_a_web_page_when_it_closes()
    {
        VantkitMessageCenter.OnVantkitRet(413, """{"methodNameID":413,"msgJsonData":"first"}""");
        VantkitMessageCenter.OnVantkitRet(413, """{"methodNameID":413,"msgJsonData":"last"}""");
        // A message without data must not erase the data received before, and neither must the
        // next one, which isn't JSON at all.
        VantkitMessageCenter.OnVantkitRet(413, """{"methodNameID":413}""");
        VantkitMessageCenter.OnVantkitRet(413, "what a page may write by mistake");
        game.Run("KX.AppFacade.gameManager:OpenUrl('file:///bin/sh', 1, false, false, '', true)");
        Assert.Equal("SDK_VANTKIT_WEB_CLOSE", game.Hear(1));
        Assert.Equal("last", game.Run("return kx.bodies.SDK_VANTKIT_WEB_CLOSE"));
    }

    [Fact]
    public void Crash_reports_respect_the_configured_channels_and_log_level_and_contain_no_tokens()
    {
        // The list holds a channel in lower case, an empty entry and an unknown name. The known
        // channel must be set up although the list also leads to a logged failure.
        game.Write("settings.json", """{ "CRASH_REPORT_ENABLE": "1", "CRASH_REPORT_CHANNEL": "faultra,,Nobody" }""");
        VantkitCrash.InitCrash();
        Assert.Equal((1, 1), FaultraAgent.Reporter);
        Assert.Contains("InitCrash failed", game.LogText);
        Assert.Equal("VANTKIT_CRASH_CALLBACK_EXTRA_DATA", VantkitMessageCenter.OnVantkitRet(1011, """{"methodNameID":1011}"""));

        // The token in the outer message must be masked, while the message of the inner exception
        // must not appear in the report at all.
        Log.Exception(new InvalidOperationException("""broken {"token":"abc"}""", new IOException("""{"token":"deep"}""")));
        // As from a script that fails in every frame.
        for (int i = 0; i < 1000; i++) Log.Exception(new InvalidOperationException("again and again"));
        VantkitCrash.SetAutoReportLogLevel((int)VantkitCrashLevel.FaultraLogLevelSilent);
        Log.Error("no exception");
        FaultraAgent.ConfigAutoReportLogLevel(int.MaxValue);
        string reports = File.ReadAllText(Path.Combine(Folders.Lasting, "reports.txt"));
        Assert.Contains("""broken {"token":"***"}""", reports);
        Assert.DoesNotContain("deep", reports);
        Assert.DoesNotContain("no exception", reports);
        // Of a thousand equal errors only the first few are written, so a script that keeps
        // failing can't flood the file.
        Assert.Equal(4, Regex.Count(reports, "again and again"));
    }

    [Fact]
    public void Account_kit_records_are_written_as_JSON_and_read_even_if_values_have_another_type()
    {
        var ret = JsonSerializable.Read<VantkitFriendRet>("""
            { "retCode": "3", "ret": 2.5, "msg": 7, "extraJson": true, "lists": [ { "openid": "a", "gender": true }, { "openid": "b" } ] }
            """);
        // Numbers and texts are converted into each other, 2.5 is cut to 2, and true becomes
        // "True" or 1 depending on the type of the field. A missing gender is 0.
        Assert.Equal((3, 2, "7", "True"), (ret.RetCode, ret.ThirdCode, ret.ThirdMsg, ret.ExtraJson));
        Assert.Equal([("a", 1), ("b", 0)], ret.FriendInfoList!.Select(static friend => (friend.Openid!, friend.Gender)));

        ret.Fill("""{ "retMsg": "later", "lists": [] }""");
        // Fill changes only what the JSON brings: the code stays 3, and an empty list leaves the
        // two friends in place.
        Assert.Equal((3, "later", 2), (ret.RetCode, ret.RetMsg, ret.FriendInfoList!.Count));
        Assert.Equal(ret.ToString(), JsonSerializable.Read<VantkitFriendRet>(ret.ToString()).ToString());
        // ToJsonString writes the names as declared and ToString in lower case. Both omit unset
        // fields and leave the Chinese character unescaped.
        Assert.Equal("""{"Type":1,"Title":"节"}""", new VantkitFriendReqInfo { Type = 1, Title = "节" }.ToJsonString());
        Assert.Equal("""{"type":1,"title":"节"}""", new VantkitFriendReqInfo { Type = 1, Title = "节" }.ToString());
        // Larger than the greatest int, 2,147,483,647. It must throw instead of wrapping round to
        // a wrong code.
        Assert.ThrowsAny<Exception>(() => ret.Fill("""{ "retCode": 3000000000 }"""));
    }

    [Fact]
    public void Every_operation_of_the_account_kit_runs_without_an_exception()
    {
        // Reflection shows a static class as both abstract and sealed, which is what the filter
        // looks for.
        var families = typeof(VantkitLogin).Assembly.GetTypes()
            .Where(static type => type.Namespace == "Nimbrel.Vantkit" && type is { IsAbstract: true, IsSealed: true } && type.Name.StartsWith("Vantkit", StringComparison.Ordinal))
            .Except([typeof(Vantkit), typeof(VantkitLog), typeof(VantkitFaultraCrash)]);
        var operations = families.SelectMany(static type => type.GetMethods(BindingFlags.Public | BindingFlags.Static | BindingFlags.DeclaredOnly))
            .Where(static method => method is { IsSpecialName: false, IsGenericMethod: false }).ToList();
        // Without this the loop could pass by calling nothing, for example after the namespace was
        // renamed.
        Assert.True(operations.Count > 60);
        foreach (var operation in operations) operation.Invoke(null, [.. operation.GetParameters().Select(static parameter => Some(parameter.ParameterType))]);

        // The kit answers requests in their order, so this is the last one.
        VantkitLogin.Logout("", "", false);
        // The second result of gsub is the number of replacements. It reaches two: one logout from
        // the loop above and one from the call just made. Lua integers arrive as long, hence 2L.
        Assert.True(TemporaryGame.RunUntil(() => game.Run("return select(2, kx.all():gsub('SDK_LOGOUT_SUCCESS', ''))") is 2L));
        Assert.DoesNotContain("unknown error", game.LogText);
    }

    [Theory]
    [InlineData("1", true)]
    [InlineData("true", false)]
    [InlineData("", true)]
    public void A_configuration_flag_is_true_for_1_and_has_its_default_when_empty(string value, bool expected)
    {
        game.Write("settings.json", $$"""{ "FLAG": "{{value}}", "NUMBER": "12" }""");
        // The default is true, so the false expected for "true" shows that the text was read and
        // rejected, not replaced by the default.
        Assert.Equal(expected, VantkitTools.GetConfig("FLAG", true));
        Assert.Equal(12, VantkitTools.GetConfig("NUMBER", 0));
    }

    /// <summary>
    /// A string has no parameterless constructor and gets a fixed value. Other types are created
    /// with their default values, so a class used as a parameter needs such a constructor.
    /// </summary>
    private static object Some(Type type) => type == typeof(string) ? "" : Activator.CreateInstance(type)!;
}
