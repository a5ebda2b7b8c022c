using Engine.Graphics;
using Engine.Rendering;
using Framework;
using KX;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace Client.Tests.Core;

/// <summary>A game without a window, with folders of its own, that is gone without a trace afterwards.</summary>
public sealed class TemporaryGame : IDisposable
{
    private readonly string lastingBefore = Folders.Lasting;
    private readonly bool wasReady = GraphicsDevice.IsReady;
    private readonly string root = Directory.CreateTempSubdirectory("velmora-test-").FullName;

    public TemporaryGame(bool hasManagerObject = true)
    {
        // A window that other tests have opened may be at home on another thread.
        GraphicsDevice.IsReady = false;
        StoredSettings.Reload();
        Folders.Lasting = root;
        Scenes.Create("Init");
        if (hasManagerObject) GameObject.KeepAcrossScenes(new GameObject(StartUp.gameMgrName));
    }

    public void Add<T>() where T : Component => AppFacade.instance.AddManager(typeof(T));

    public string Write(string path, string text)
    {
        string file = Path.Combine(root, path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
        return file;
    }

    public string Read(string path) => File.ReadAllText(Path.Combine(root, path));

    /// <summary>Runs frames until something is so, for two minutes at most: a busy machine takes its time.</summary>
    public static bool RunUntil(Func<bool> isSo)
    {
        for (double end = Time.RealTime + 120; !isSo(); GameLoop.RunFrame(0.016))
        {
            if (Time.RealTime > end) return false;
            Thread.Sleep(1);
        }

        return true;
    }

    public void Dispose()
    {
        AppFacade.luaManager.OrNull()?.Close();
        Scenes.DestroyAll();

        // What it was loading stands still without it, and would keep the next game waiting.
        AssetMananger.taskes.Clear();
        BundleManager.taskes.Clear();
        Facade.End();
        // Whoever quit or restarted it was its player, not the test program.
        Application.QuitRequested = false;
        StoredSettings.Reload();
        GraphicsDevice.IsReady = wasReady;
        Folders.Lasting = lastingBefore;
        TemporaryFolder.Delete(root);
    }
}
