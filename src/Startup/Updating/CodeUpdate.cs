using Engine.Assets;
using Engine.UI.Controls;
using KX.Manager;

namespace Startup;

/// <summary>Updates the game's code before it is loaded. This usually avoids a restart, and it repairs even code that crashes at once.</summary>
/// <remarks>After a failed download, the game starts with the installed code, and tries again on its launcher screen.</remarks>
public sealed class CodeUpdate
{
    private const string Screen = "InitScene/Prefabs/CodeUpdate";
    private const double ListTimeout = 2;

    private readonly Task work;
    private volatile DownloadBatch? download;

    private CodeUpdate()
    {
        var package = PkgVersion.ReadPackaged();
        // The publisher's kits update the code themselves.
        bool isAsked = !PackagedFiles.TryFind("surgel.txt", out _) & PackagedFiles.TryFind("update.txt", out string? server);
        var configuration = isAsked ? Task.Run(() => UpdateConfiguration.Fetch(File.ReadAllText(server!).Trim(), package, ListTimeout)) : null;
        work = Task.Run(async () =>
        {
            LastWorkingVersion.Prepare(package);
            if (configuration is not null) await Update(package, configuration);
        });
    }

    /// <summary>Starts the update in the background. It rolls back an edition that has failed, and downloads the code of a newer one.</summary>
    public static CodeUpdate Begin() => new();

    /// <summary>
    /// Waits for the update and shows its progress. False when the player quits meanwhile. Throws a <see cref="PlatformException"/> when a
    /// rollback fails.
    /// </summary>
    public bool Finish()
    {
        GameObject? screen = null;
        Slider? bar = null;
        bool isWanted = Application.RunUntil(() =>
        {
            if (download is { } coming && !screen && AssetStore.LoadBuiltIn<GameObject>(Screen) is { } template)
            {
                screen = GameObject.Instantiate(template);
                bar = screen.GetComponentInChildren<Slider>();
            }

            if (bar) bar!.Value = download!.Received / (float)Math.Max(1, download.Size);
            return work.IsCompleted;
        });
        EngineObject.Destroy(screen);
        if (isWanted) work.GetAwaiter().GetResult();
        return isWanted;
    }

    private async Task Update(PkgVersion package, Task<UpdateConfiguration> answer)
    {
        try
        {
            var configuration = await answer;
            if (!configuration.enableUpdater || PkgVersion.IsOlder(package.version, configuration.apkVersion)) Edition.StayWithInstalled();
            else await Edition.FetchNewest(configuration.AddressesOf(package), ListTimeout);

            if (Edition.Newest is { } newest) await Download(newest);
            else if (!Edition.Installed.IsWhole) LastWorkingVersion.Rollback();
        }
        catch (Exception exception) when (exception is not PlatformException)
        {
            Log.Warning($"The update of the game's code has failed: {exception.Message}");
        }
    }

    private async Task Download(Edition edition)
    {
        if (edition.Code == GameCode.FindVersion() || await CodeDownload.Prepare(edition, ListTimeout) is not { } code) return;
        download = code.Batch;
        if (await code.Batch.Run()) code.Install();
    }
}
