using System.Collections;
using KX.Core;
using KX.Utility;
using Startup;

namespace KX.Manager;

/// <summary>Updates code, scripts and resources to the same edition: the newest, or else the installed one.</summary>
/// <remarks>A download may fail because a newer edition was published meanwhile. Then everything is compared again.</remarks>
internal sealed class EditionUpdater(IUpdaterHandler updaterHandler, UpdaterUIModel updaterModel, LuaUpdater lua, ResourcesUpdater resources) : Updater(updaterHandler, updaterModel)
{
    /// <summary>Called when the update enters a step of the boot sequence, with the step's number and its code in reports to the publisher.</summary>
    public Action<int, int> Entered { get; init; } = static (_, _) => { };

    private static bool IsWhole => Edition.Installed is { IsWhole: true } edition && (edition.Version == 0 || edition.Code == GameCode.Running);

    private bool HasUpdates => lua.newVersionAvailable || resources.newVersionAvailable;

    public IEnumerator Update()
    {
        for (bool isSettled = false; !isSettled;)
        {
            yield return FindEdition();
            yield return UpdateCode();
            var edition = Edition.Newest;
            Entered(5, 8);
            yield return lua.CheckLuaUpdate();
            Entered(6, 9);
            yield return resources.CheckResUpdate();
            Entered(7, 10);
            if (edition != Edition.Newest) continue;

            bool isDeclined = false;
            if (HasUpdates) yield return AskForDownload(answer => isDeclined = !answer);
            if (!isDeclined && lua.newVersionAvailable) yield return lua.LuaUpdateRoutine();
            if (!isDeclined && !lua.newVersionAvailable && resources.newVersionAvailable) yield return resources.ResUpdateRoutine();
            isSettled = isDeclined || !HasUpdates;
            if (!isDeclined && isSettled) edition?.RecordInstalled(isWhole: true);
        }
    }

    /// <summary>
    /// Looks up the newest edition. If there is none to install, but the installed one is incomplete, restarts with the last working version.
    /// </summary>
    private IEnumerator FindEdition()
    {
        if (!updaterHandler.enableUpdater || PackageUpdater.HasNewApk()) Edition.StayWithInstalled();
        else yield return Insist(updaterHandler.FindEdition);
        if (Edition.Newest is not null || IsWhole) yield break;
        LastWorkingVersion.RollbackAtNextStart();
        yield return Restart();
    }

    /// <summary>Downloads newer game code and restarts with it. Usually, <see cref="CodeUpdate"/> has done so before the game was loaded.</summary>
    private IEnumerator UpdateCode()
    {
        while (Edition.Newest is { } edition && edition.Code != GameCode.Running)
        {
            CodeDownload? code = null;
            yield return InsistOnNewest(async (newest, timeout) => code = await CodeDownload.Prepare(newest, timeout));
            if (code is not null)
            {
                updaterModel.message = Texts.RestartForCode;
                var download = code.Batch.Run();
                yield return Watch(code.Batch, download);
                if (download.GetAwaiter().GetResult())
                {
                    yield return InBackground(code.Install);
                    yield return Restart();
                }

                yield return AskToReconnect();
            }

            yield return FindEdition();
        }
    }

    /// <summary>Asks the player before a download that is optional or uses a metered connection.</summary>
    /// <param name="take">Gets whether the player accepts. Not called when the player isn't asked.</param>
    private IEnumerator AskForDownload(Action<bool> take)
    {
        GameLog.Log($"9.luaUpdater.newVersionAvailable:{lua.newVersionAvailable}---resUpdater.newVersionAvailable:{resources.newVersionAvailable}---resUpdater.updateTyp:{resources.updateType}");
        updaterModel.luaUpdaterAvailable = lua.newVersionAvailable;
        updaterModel.resUpdaterAvailable = resources.newVersionAvailable;
        yield return resources.InitPatchDiff([.. resources.activePatchList, .. resources.preloadedPatchList]);
        double bytes = lua.DownloadSize + resources.DownloadSize;
        updaterModel.ExpectDownloads(bytes);

        // Only resources that the installed edition can do without are optional.
        bool mayDecline = !lua.newVersionAvailable && resources.updateType == PatchUpdateType.Confirm && IsWhole;
        if (!mayDecline && (bytes == 0 || Engine.Platform.Network.Reachability == Reachability.Local)) yield break;
        string title = Texts.Of("BEFRORE_DOWNING_TITLE"), size = string.Format(Texts.Of("BEFRORE_DOWNING_TIPS"), bytes / 1048576.0);
        var answer = mayDecline
            ? updaterModel.initSceneUIManager!.WaitMessageBox(title, size, Texts.Of("BTN_CANCEL"), Texts.Of("BTN_OK"))
            : updaterModel.initSceneUIManager!.WaitMessageBox(title, size, Texts.Of("BTN_OK"));
        yield return Facade.GetManager<AsyncRequestManager>().StartRequest(answer);
        take(answer.isRightButtonClicked);
    }

    private static IEnumerator Restart()
    {
        DeviceInfo.RestartApp();
        while (true) yield return null;
    }
}
