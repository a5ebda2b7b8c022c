/*
 * Publishes the full game to a local update server, shrinks a copy, and plays that copy while the
 * server is stopped and started again. The order matters: the client reaches the title while the
 * server runs, meets the shut door during the outage, and can enter the vaults only after the
 * download.
 */
namespace Play.Tests;

/// <summary>The small installation package: players can start at once, and the vaults are downloaded during play.</summary>
public sealed class SmallPackageTests(SampleGame game) : IClassFixture<SampleGame>
{
    [Fact]
    public void The_missing_part_of_a_small_package_is_downloaded_during_play_despite_an_outage_of_the_update_server()
    {
        using var folder = new TemporaryFolder();
        using var site = new UpdateSite();
        string small = $"{folder.Path}/small";
        Assert.Contains("recorded", site.Publish(game.Files));
        UpdateSite.Run("shrink", game.Files, small);
        File.Copy(site.PublicKey, $"{small}/publisher.pem");
        folder.Write("small/update.txt", site.Address);

        using var kim = new RunningClient(game, "kim", files: small);
        GameFlowTests.ReachTitle(kim);
        site.GoAway();
        GameFlowTests.Enter(kim, "Kim");
        kim.Ask("player.stand(98, 26, 204.5)");
        kim.WaitForNotification("on their way");
        kim.SaveScreenshot("9 shut door");

        // The server returns on the same port with the same folder, so the address in update.txt
        // is still valid.
        site.Serve();
        kim.WaitUntil("KX.Utility.PUtil.isSmallABDownloadFinished");
        kim.Ask("require('scene.scenes').open 'vaults'");
        kim.WaitUntil("require('scene.scenes').name == 'vaults'");
        GameFlowTests.Arrive(kim);
        kim.SaveScreenshot("10 vaults");
        Assert.DoesNotContain("file not exist", kim.Log);
        kim.Quit();
    }
}
