using Engine.Assets;
using Engine.UI.Controls;

namespace Startup;

/// <summary>Fetches newer code of the game before any of it is loaded. So there is no restart, and code that crashes can't prevent its own repair.</summary>
/// <remarks>Whatever goes wrong on the way, the game starts with the code that is there.</remarks>
public sealed class CodeUpdate
{
    private const string Screen = "InitScene/Prefabs/CodeUpdate";
    private const double ListPatience = 2;

    private readonly string server;
    private readonly Task work;
    private volatile DownloadBatch? download;

    private CodeUpdate(string server)
    {
        this.server = server;
        work = Task.Run(Update);
    }

    private static string Drafts => Path.Combine(Folders.Lasting, "patch/code");

    /// <summary>Begins to ask the update server, if there is one. The window can open meanwhile.</summary>
    public static CodeUpdate? Begin()
    {
        // The publisher's kits bring the code themselves.
        if (PackagedFiles.TryFind("surgel.txt", out _) || !PackagedFiles.TryFind("update.txt", out string? file)) return null;
        string server = File.ReadAllText(file).Trim();
        return server.Length == 0 || PackagedFiles.IsPackaged(server) ? null : new CodeUpdate(server);
    }

    /// <summary>Waits until the newest code is there, and shows how far it is. False when the player did not want to wait.</summary>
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
        return isWanted;
    }

    private async Task Update()
    {
        try
        {
            var list = await SignedList.Fetch($"{UpdateAddresses.Code(server)}?v={Environment.TickCount64}", ListPatience);
            var current = GameCode.ReadDownloaded();
            if (list is null || list.Version <= (current?.Version ?? GameCode.PackagedVersion())) return;
            if (!GameCode.FitsProgram(list)) Log.Warning($"The code {list.Version} of the game needs a newer program than this one.");
            else await Install(list, current is null ? GameCode.Packaged : GameCode.Downloaded);
        }
        catch (Exception exception)
        {
            Log.Warning($"The code of the game stays as it is: {exception.Message}");
        }
    }

    private async Task Install(SignedList list, string current)
    {
        var batch = new DownloadBatch(atOnce: 8) { Patience = 5, MostFailures = 4 };
        var sources = new List<(string Name, string File)>();
        foreach (var (name, file) in list.Files)
        {
            string known = SafePath.Combine(current, name), fresh = SafePath.Combine(Drafts, name);
            bool isKnown = Digest.Matches(known, file.Digest);
            sources.Add((name, isKnown ? known : fresh));
            if (!isKnown) batch.Add(new WantedFile(name, $"{UpdateAddresses.CodeFile(server, name)}?v={list.Version}", fresh, file.Digest, file.Size));
        }

        download = batch;
        if (!await batch.Run()) return;
        var folder = new FolderSwap(GameCode.Downloaded);
        folder.Begin(sources);
        list.Save(Path.Combine(folder.Draft, GameCode.List));
        folder.Commit();
        if (Directory.Exists(Drafts)) Directory.Delete(Drafts, recursive: true);
        Log.Info($"The game has the code {list.Version} now.");
    }
}
