using System.Collections;
using System.Globalization;
using KX.Const;
using KX.Core;
using KX.Utility;
using Nimbrel.Torrin;
using QuivMobile;
using Startup;

namespace KX.Manager;

// Fetching files through the kit, which tells how they come while it is given its frames.
public sealed partial class TorrinUpDater : ITorrinCallBack
{
    /// <summary>Seconds after which a download in play tries again by itself.</summary>
    private const float Pause = 20;

    /// <summary>Less is there before anybody could read about it.</summary>
    private const int WorthTelling = 20 * 1024;

    private readonly Dictionary<ulong, Coming> tasks = [];
    private readonly List<string> failed = [];
    private ITorrinMgr? kit;
    private bool? hasStarted;
    private Action<string>? arrived;
    private string progressText = "";
    private long arrivedSize;

    /// <summary>Bytes that were there before, which nobody waits for.</summary>
    private long sizeBefore;

    /// <summary>Kilobytes that are there, of how many, and what to say about it.</summary>
    public Action<int, int, string>? ProgressValueCallBack { get; set; }

    /// <summary>What is on its way arrives, but nothing else is begun.</summary>
    internal bool IsPaused { get; set; }

    /// <summary>Bytes of what comes now, and how many of them are there.</summary>
    internal long TotalSize { get; private set; }

    internal long PresentSize => arrivedSize + tasks.Values.Sum(static file => file.Now);

    private IEnumerator StartKit()
    {
        while (hasStarted != true)
        {
            hasStarted = null;
            kit = IQuivLibrary.Installed!.CreateTorrinManager();
            kit.Init(Describe(), this);
            while (hasStarted is null)
            {
                kit.Update();
                yield return null;
            }

            if (hasStarted == false) yield return Updater.AskToReconnect();
        }
    }

    private static TorrinConfig Describe() => new()
    {
        maxDownTask = 5,
        resDir = Folders.Lasting,
        torrinServerUrl = torrinServerUrl,
        torrinProductId = torrinChannelId,
        torrinGameId = (int)ClientSettings.Current.CloudGameId,
        surgelProductId = SurgelUpdater.surgelChannelId,
        surgelAppVersion = SurgelUpdater.ProgramVersion,
        surgelResVersion = SurgelUpdater.Instance.SourceVersion,
    };

    private bool IsReady(string name) => kit!.IsFileReady(kit.GetFileId(name));

    /// <summary>Fetches files, however long it takes. They may have failed because they are newer than the kit knows. Who plays isn't asked.</summary>
    private IEnumerator Fetch(IEnumerable<string> names, Action<string>? onArrival = null)
    {
        yield return TryFetch(names, onArrival);
        while (failed.Count > 0)
        {
            yield return isInPlay ? new WaitSeconds(Pause) : Updater.AskToReconnect();
            hasStarted = null;
            yield return StartKit();
            if (version.Length > 0 && !IsReady(VersionFile)) yield return Abandon();
            yield return TryFetch([.. failed], onArrival);
        }
    }

    /// <summary>Something newer was published, to which nothing fits that is here. All of it comes at the next start.</summary>
    private IEnumerator Abandon()
    {
        if (isInPlay) TargetResourcesUpdater.Instance.isForNextStart = true;
        else DeviceInfo.RestartApp();
        while (true) yield return null;
    }

    private IEnumerator TryFetch(IEnumerable<string> names, Action<string>? onArrival = null)
    {
        arrived = onArrival;
        failed.Clear();
        foreach (string name in names)
        {
            ulong task = kit!.DownloadFile(kit.GetFileId(name));
            if (task != ITorrinMgr.NoTask) tasks[task] = new Coming(name);
            else GameLog.LogError($"{LogTexts.KitLacksFile}{name}");
        }

        CrashLoopGuard.IsPaused = true;
        while (tasks.Count > 0)
        {
            Pump();
            Tell(PresentSize - sizeBefore, Math.Max(TotalSize - sizeBefore, tasks.Values.Sum(static file => file.Total)));
            yield return null;
        }

        CrashLoopGuard.IsPaused = false;
    }

    internal void Pump()
    {
        if (!IsPaused) kit?.Update();
    }

    private void Tell(long now, long total)
    {
        if (ProgressValueCallBack is null || total < WorthTelling) return;
        string text = string.Format(CultureInfo.InvariantCulture, progressText, Megabytes(now), Megabytes(total));
        ProgressValueCallBack((int)(now >> 10), (int)(total >> 10), text);
    }

    private static double Megabytes(long bytes) => Math.Round(bytes / 1048576.0, 2);

    private void Stop()
    {
        foreach (ulong task in tasks.Keys) kit!.RemoveTask(task);
        tasks.Clear();
    }

    // ---- What the kit tells ----------------------------------------------------------------------------------

    void ITorrinCallBack.OnInitReturn(bool isSuccess, uint errorCode) => hasStarted = isSuccess;

    /// <summary>Only what has come whole counts as there.</summary>
    void ITorrinCallBack.OnDownloadReturn(ulong taskId, uint fileId, bool isSuccess, uint errorCode)
    {
        if (!tasks.Remove(taskId, out var file)) return;
        if (isSuccess) arrived?.Invoke(file.Name);
        else failed.Add(file.Name);
    }

    void ITorrinCallBack.OnDownloadProgress(ulong taskId, long nowSize, long totalSize)
    {
        if (tasks.TryGetValue(taskId, out var file)) (file.Now, file.Total) = (nowSize, totalSize);
    }

    private sealed class Coming(string name)
    {
        public readonly string Name = name;
        public long Now;
        public long Total;
    }
}
