/*
 * Checks how update data on disk and from the server is read when it is damaged, old or wrongly
 * typed, and how the progress bar follows downloads. The tests call the game's classes directly,
 * without a server, and work on the files of a temporary game that is disposed of after each test.
 * The server list and the player's address are static state, so the tests set or refill them
 * before they look at the results. Read plays a restart for the download record: it loads a new
 * object from the files alone.
 */
using System.Collections;
using KX.Manager;
using KX.Utility;
using Startup;

namespace Client.Tests.Update;

public sealed class RecordTests : IDisposable
{
    private readonly TemporaryGame game = new();

    public void Dispose() => game.Dispose();

    [Fact]
    public void Complete_entries_of_the_download_record_are_still_read_after_a_crash_or_concurrent_writes()
    {
        // The lengths of these files decide which entries count. "both" has two characters, which
        // fits size 2 of its newer entry and not size 1 of the older one; "cut off" is empty
        // although the table gives it size 1.
        foreach (var (name, content) in ((string, string)[])[("old", "1"), ("both", "22"), ("new", "22"), ("cut off", ""), .. Enumerable.Range(0, 50).Select(static i => ($"f{i}", "333"))])
            game.Write($"Common/bundles/{name}", content);
        game.Write("Common/downloadResFile.json", """{"old":{"md5":"1","size":1},"both":{"md5":"1","size":1},"cleared away":{"md5":"1","size":1},"cut off":{"md5":"1","size":1}}""");
        // This file holds one entry per line without enclosing braces, so a crash can leave the
        // last line incomplete, as with "half". The line for "both" must win over the table: md5 2
        // instead of 1.
        game.Write("Common/tmpDownloadResFile.json", "\"both\":{\"md5\":\"2\",\"size\":2},\n\"new\":{\"md5\":\"2\",\"size\":2},\n\"half\":{\"md");
        var record = Read();
        Assert.True(record.JudgeResFileInDic("old", "1") && record.JudgeResFileInDic("both", "2") && record.JudgeResFileInDic("new", "2"));
        Assert.False(record.ContainsFile("half") || record.ContainsFile("cleared away") || record.ContainsFile("cut off"));
        // Reading takes over the lines and empties the file, so the next writes start from
        // nothing.
        Assert.Equal("", game.Read("Common/tmpDownloadResFile.json"));

        // Fifty writers share one file. A lost or interleaved line would break the exact text
        // expected for f7 or the count of 50 below.
        Parallel.For(0, 50, i => record.WriteTmpInfo($"f{i}", new ResFilesInfo("3", 3)));
        Assert.Contains("\"f7\":{\"md5\":\"3\",\"size\":3},\n", game.Read("Common/tmpDownloadResFile.json"));
        // Each pass reads the files anew. The first reading empties the temporary file, so the
        // later ones succeed only if the entries were also saved elsewhere.
        Assert.Equal(50, Enumerable.Range(0, 50).Count(i => Read().ContainsFile($"f{i}")));

        // A truncated table only leads to new downloads: the game still starts.
        game.Write("Common/downloadResFile.json", "{\"old\":{");
        Assert.False(Read().ContainsFile("old"));
    }

    [Theory]
    [InlineData("""{ "serverlist": { "A": [ { "name": "x", "port": 1 } ] }, "whiteip": "11.2.3.40,5.6.7.8" }""", "5.6.7.8", "SERVER_LIST_LOADED", true)]
    [InlineData("""{ "serverlist": { "A": [ { "name": "x", "port": 1 } ] }, "whiteip": "11.2.3.40" }""", "1.2.3.4", "SERVER_LIST_LOADED", false)]
    [InlineData("""{ "serverlist": { "A": [] }, "whiteip": "11.2.3.40" }""", "", "SERVER_LIST_LOADED", false)]
    [InlineData("""{ "serverlist": {} }""", "1.2.3.4", "SERVER_LIST_DLOAD_DISABLE", false)]
    [InlineData("[]", "1.2.3.4", "SERVER_LIST_DLOAD_EMPTY", false)]
    [InlineData("<html>", "1.2.3.4", "SERVER_LIST_DLOAD_ERR", false)]
    public void A_server_list_response_is_validated_and_its_IP_whitelist_applied_to_the_player(string answer, string address, string message, bool isWhite)
    {
        PUtil.myIp = address;
        var updater = new ServerListUpdater { updaterHandler = new Velmora.Manager.UpdaterHandler() };
        // The tuple is evaluated from left to right, so isWhiteIp is read after the response has
        // set it. As a static member it could otherwise still hold the result of another case.
        Assert.Equal((message, isWhite), (updater.ApplyResponse(answer), ServerListUpdater.isWhiteIp));
        Assert.Equal(message == "SERVER_LIST_LOADED", File.Exists(updater.updaterHandler.serverListFile));

        // The list can be used even if it can't be saved, such as on a full disk.
        File.Delete(updater.updaterHandler.serverListFile);
        // A folder in the place of the file makes saving fail. The file has to be deleted first,
        // because a folder can't be created over it; for the rejected answers there is none, and
        // File.Delete then does nothing.
        Directory.CreateDirectory(updater.updaterHandler.serverListFile);
        Assert.Equal(message, updater.ApplyResponse(answer));
    }

    [Fact]
    public void Older_formats_of_the_server_list_are_supported()
    {
        var updater = new ServerListUpdater { updaterHandler = new Velmora.Manager.UpdaterHandler() };
        updater.ApplyResponse("[]");
        // The 25 servers are split into groups of ten named by their positions, so s21 comes first
        // in "21-25". Its port is given as the text "7" and becomes 8000 + 7 = 8007.
        updater.InitServerInfo($"[0, [{string.Join(',', Enumerable.Range(1, 25).Select(static i => $"[\"s{i}\", \"1.2.3.{i}\", 1, \"7\", {i}]"))}]]");
        Assert.Equal(["1-10", "11-20", "21-25"], ServerListUpdater.servDict.Keys);
        Assert.Equal(("s21", 8007, 21), (ServerListUpdater.servDict["21-25"][0].name, ServerListUpdater.servDict["21-25"][0].port, ServerListUpdater.servDict["21-25"][0].sid));

        // The fourth value, 2, gives port 8002, and the fifth, 9, gives both tsid and the start of
        // the host name before the domain. The empty row adds no server, and a group that isn't a
        // list, such as B, must not stop the reading.
        updater.InitPlatformServerInfo("""{ "domain": "valley.example", "servers": { "A": [["x", 3, 1, 2, 9], []], "B": 0 } }""");
        var server = Assert.Single(ServerListUpdater.servDict["A"]);
        Assert.Equal(("s9-valley.example", 8002, 9), (server.ip, server.port, server.tsid));
    }

    [Fact]
    public void Update_configuration_values_of_a_wrong_type_are_converted_if_possible_and_otherwise_ignored()
    {
        var config = LenientJson.Read<Velmora.Manager.UpdaterHandler.UpdaterConfig>("""
            {
              // Written by hand.
              "luaVersion": "12", "resVersion": true, "smallPkgCount": null, "apkSize": [1], "serverListSwitch": "two",
              "enableUpdater": 1, "isInside": "False", "appVersion": 4, "androidMainUrl": " http://updates.example/ ", "unknown": {},
            }
            """);
        // Text and booleans turn into numbers ("12" to 12, true to 1). For null, a list or the
        // word "two" the field is left alone, which is why serverListSwitch is 1 here and the
        // other two are 0.
        Assert.Equal((12, 1, 0, 0, 1), (config.luaVersion, config.resVersion, config.smallPkgCount, config.apkSize, config.serverListSwitch));
        Assert.Equal((true, false, "4", "http://updates.example/"), (config.enableUpdater, config.isInside, config.appVersion, config.androidMainUrl));
    }

    [Fact]
    public void The_progress_bar_of_an_update_never_decreases_moves_with_the_downloaded_bytes_and_is_full_at_the_end()
    {
        const double Mega = 1048576;
        var model = new UpdaterUIModel();
        var seen = new List<float>();
        void See() => seen.Add(model.WholeProgress);
        // Adds one entry to seen for each step, and the checks below rely on these positions: 0 is
        // the loading step, 1 the file list, 2 and 3 the scripts, 4 to 7 the bundles.
        void Download(double size, params double[] steps)
        {
            model.PushMessage(UpdaterMessage.StartDownload, size);
            foreach (double done in steps)
            {
                model.UpdateDownloadProgress(done, 0, 3);
                See();
            }
        }

        model.UpdateLoadingProgress(7, 7, "first");
        See();
        // A file list, whose size is unknown, then scripts and bundles.
        Download(0, 0);
        Assert.Equal((seen[0], "first"), (seen[^1], model.importentMessage));
        // The announced total lets the bar weigh each download: the bundles are 100 of 101 MB, so
        // each half of them should move it by nearly half of its length.
        model.ExpectDownloads(101 * Mega);
        Download(Mega, 0, Mega);
        Assert.Contains("1024KB", model.importentMessage);
        // The last step goes back from 100 to 99 MB, as when a part is loaded again. The text
        // follows the number down, but the bar has to stay where it is.
        Download(100 * Mega, 0, 50 * Mega, 100 * Mega, 99 * Mega);
        Assert.Contains("99MB", model.importentMessage);
        Assert.InRange(seen[5] - seen[4], 0.3f, 0.5f);
        Assert.InRange(seen[6] - seen[5], 0.3f, 0.5f);
        model.UpdateLoadingProgress(7, 7, "first");
        See();
        model.UpdateSVCProgress(0);
        See();
        Assert.InRange(seen[^1], 0.8f, 0.99f);
        model.UpdateSVCProgress(1);
        See();
        Assert.Equal(1, seen[^1]);
        Assert.Equal(seen.Order(), seen);

        // The publisher's kits don't announce their downloads: here a list of files, then bundles.
        model = new UpdaterUIModel();
        model.UpdateKitProgress(50_000, 50_000);
        // The finished list of 50,000 bytes must not count as a full bar once the far larger
        // download begins.
        model.UpdateKitProgress(0, 100 * Mega);
        Assert.InRange(model.WholeProgress, 0, 0.05f);
        model.UpdateKitProgress(50 * Mega, 100 * Mega);
        Assert.InRange(model.WholeProgress, 0.4f, 0.5f);
    }

    private static CommonResourcesSaveInfo Read()
    {
        var record = new CommonResourcesSaveInfo();
        // The method is a coroutine, so its body runs only while it is stepped. The loop runs it
        // to the end without the game loop and ignores what it yields.
        for (IEnumerator reading = record.InitLocalInfoDic(true); reading.MoveNext();)
        {
        }

        return record;
    }
}
