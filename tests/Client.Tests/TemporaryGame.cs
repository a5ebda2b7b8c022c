using Engine.Graphics;
using Engine.Rendering;
using Framework;
using KX;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace Client.Tests;

/// <summary>
/// A game with a temporary data folder, without a window unless a <see cref="TestWindow"/> is created after it. Disposing it also discards its
/// scenes, managers and running loads.
/// </summary>
public sealed class TemporaryGame : IDisposable
{
    private readonly string lastingBefore = Folders.Lasting;
    private readonly bool wasReady = GraphicsDevice.IsReady;
    private readonly string root = Directory.CreateTempSubdirectory("velmora-test-").FullName;

    public TemporaryGame(bool hasManagerObject = true)
    {
        // The window that other tests have opened may belong to another thread.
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

    /// <summary>Runs frames until a condition holds, for up to two minutes, since a busy machine is slow. Returns whether it holds.</summary>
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

        // Running loads can't finish without the game, and would block the next one.
        AssetMananger.taskes.Clear();
        BundleManager.taskes.Clear();
        Facade.End();
        // A request to quit or restart was meant for this game, not for the test program.
        Application.QuitRequested = false;
        StoredSettings.Reload();
        GraphicsDevice.IsReady = wasReady;
        Folders.Lasting = lastingBefore;
        TemporaryFolder.Delete(root);
    }
}
