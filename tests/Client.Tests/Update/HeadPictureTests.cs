/*
 * Tests the download of players' avatar images into Common/HeadPicture, with a local server and a
 * listener that stands for the game's scripts. Each test hands ids and addresses to
 * TargetResourcesUpdater through Fetch, runs the game until the listener has heard a given number
 * of notices, and then compares cached files and requests. Notices and requests add up over a
 * test, so each expected count includes the earlier steps.
 */
using Client.Tests.Core;
using KX;
using KX.Manager;

namespace Client.Tests.Update;

public sealed class HeadPictureTests : IDisposable
{
    private readonly TemporaryGame game = new();
    private readonly FaultyUpdateServer server;
    private readonly Listener scripts;

    public HeadPictureTests()
    {
        game.Write("site/one.png", "1");
        game.Write("site/two.png", "2");
        server = new FaultyUpdateServer(Path.Combine(Folders.Lasting, "site"));
        game.Add<AsyncRequestManager>();
        var thing = new GameObject("scripts");
        // The object stays inactive while the listener is added, so that Names is set before the
        // component becomes active.
        thing.SetActive(false);
        scripts = thing.AddComponent<Listener>();
        scripts.Names = ["SDK_HEAD_PICTURE_SUCCESS"];
        thing.SetActive(true);
    }

    public void Dispose()
    {
        server.Dispose();
        game.Dispose();
    }

    [Fact]
    public void Avatar_images_are_in_the_cache_when_scripts_are_notified()
    {
        Fetch(("ada", "one.png"), ("ben", "two.png"));
        Assert.True(TemporaryGame.RunUntil(() => scripts.Heard.Count == 1));
        Assert.Equal(("1", "2"), (game.Read("Common/HeadPicture/ada.png"), game.Read("Common/HeadPicture/ben.png")));
        Assert.Equal(2, server.Requests.Count);
    }

    [Fact]
    public void A_failed_download_of_an_avatar_image_does_not_prevent_the_others_and_is_repeated_later()
    {
        Fetch(("ada", "one.png"), ("ben", "two.png"));
        Assert.True(TemporaryGame.RunUntil(() => scripts.Heard.Count == 1));
        server.Faults["two.png"] = FaultyUpdateServer.Fault.Missing;
        Fetch(("ada", "two.png"), ("ben", "one.png"));
        Assert.True(TemporaryGame.RunUntil(() => scripts.Heard.Count == 2));
        // The download of two.png for ada failed, so her earlier image "1" must survive, while
        // ben's is replaced.
        Assert.Equal(("1", "1"), (game.Read("Common/HeadPicture/ada.png"), game.Read("Common/HeadPicture/ben.png")));
        TargetResourcesUpdater.Instance.DownHeadPicture();
        Assert.True(TemporaryGame.RunUntil(() => scripts.Heard.Count == 3));
        // Two requests for each batch and one for the repeat of ada make 5; ben's image isn't
        // requested again. The repeat succeeds although nothing here removes the fault, so a fault
        // counts for one request.
        Assert.Equal(("2", 5), (game.Read("Common/HeadPicture/ada.png"), server.Requests.Count));
    }

    /// <summary>The ids come from other players.</summary>
    [Fact]
    public void A_player_id_cannot_lead_outside_the_avatar_cache()
    {
        Fetch(("ada", "one.png"), ("../../evil", "one.png"), ("ben", "two.png"));
        Assert.True(TemporaryGame.RunUntil(() => scripts.Heard.Count == 1));
        Assert.Equal(("1", "2"), (game.Read("Common/HeadPicture/ada.png"), game.Read("Common/HeadPicture/ben.png")));
        // Three entries lead to two requests: the id with "../" is dropped before its download,
        // and the notice for the others still comes.
        Assert.Equal(2, server.Requests.Count);
        Assert.Null(TargetResourcesUpdater.Instance.LoadOneImage("../../evil", 0));
    }

    [Fact]
    public void An_avatar_download_that_is_running_when_a_new_batch_is_requested_completes_and_is_not_repeated()
    {
        server.Faults["one.png"] = FaultyUpdateServer.Fault.Slow;
        Fetch(("dan", "one.png"), ("eve", "two.png"));
        Assert.True(TemporaryGame.RunUntil(() => server.Requests.Count == 1));
        Fetch(("eve", "two.png"));
        // The index names dan only once his slow download is recorded, though the second batch
        // didn't contain him. The third batch then finds both images and adds no request.
        Assert.True(TemporaryGame.RunUntil(() => scripts.Heard.Count == 1 && game.Read("Common/downloadHeadFile.json").Contains("dan")));
        Fetch(("dan", "one.png"), ("eve", "two.png"));
        Assert.True(TemporaryGame.RunUntil(() => scripts.Heard.Count == 2));
        Assert.Equal(2, server.Requests.Count);
    }

    [Fact]
    public void A_failure_to_write_the_index_of_the_avatar_cache_is_logged()
    {
        // A folder in the place of the index file makes writing that file fail.
        Directory.CreateDirectory(Path.Combine(Folders.Lasting, "Common/downloadHeadFile.json"));
        string told = "";
        Log.Written += Listen;
        Fetch(("cid", "one.png"));
        Assert.True(TemporaryGame.RunUntil(() => told.Contains("DownLoadFail")));
        Log.Written -= Listen;

        void Listen(LogEntry entry) => told += entry.Message;
    }

    private void Fetch(params (string Player, string Picture)[] pictures) => TargetResourcesUpdater.Instance.SavaHeadLocalInfo(
        [.. pictures.Select(static one => one.Player)], [.. pictures.Select(one => server.Address + one.Picture)]);
}
