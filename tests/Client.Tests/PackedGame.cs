using System.IO.Compression;
using KX;
using KX.Core;
using KX.Manager;

namespace Client.Tests;

/// <summary>The packed sample game, shared by all tests that need it.</summary>
[CollectionDefinition]
public sealed class PackedGames : ICollectionFixture<PackedGame>;

/// <summary>A copy of the packed sample game, in which tests can replace files and scripts.</summary>
public sealed class PackedGame : IDisposable
{
    private readonly string before = Folders.Packaged;
    private readonly string folder = Directory.CreateTempSubdirectory("velmora-game-").FullName;
    private readonly string scriptFile;
    private readonly byte[] ownScripts;

    public PackedGame()
    {
        TemporaryFolder.Copy(SampleContent.Pack(), folder);
        scriptFile = Path.Combine(folder, "lua64.zip");
        ownScripts = File.ReadAllBytes(scriptFile);
    }

    /// <summary>Whether the scene that was opened last and its surrounding land are loaded, and the camera is warmed up.</summary>
    public static bool IsSceneReady() => AppFacade.luaManager.DoString("return require('scene.scenes').isReady")![0] is true;

    public static void Open(string scene) => AppFacade.luaManager.DoString($"require('scene.scenes').open '{scene}'");

    public string Read(string path) => File.ReadAllText(Path.Combine(folder, path));

    public string ReadScript(string name)
    {
        using var scripts = ZipFile.OpenRead(scriptFile);
        using var reader = new StreamReader(scripts.GetEntry(name)!.Open());
        return reader.ReadToEnd();
    }

    public void Write(string path, string text) => File.WriteAllText(Path.Combine(folder, path), text);

    /// <summary>Makes the client load this copy of the game, with its original scripts except for those given.</summary>
    public void Use(params (string Name, string Text)[] otherScripts)
    {
        Folders.Packaged = folder;
        File.WriteAllBytes(scriptFile, ownScripts);
        using var scripts = ZipFile.Open(scriptFile, ZipArchiveMode.Update);
        foreach (var (name, text) in otherScripts)
        {
            scripts.GetEntry(name)?.Delete();
            using var writer = new StreamWriter(scripts.CreateEntry(name).Open());
            writer.Write(text);
        }
    }

    public void Dispose()
    {
        Folders.Packaged = before;
        TemporaryFolder.Delete(folder);
    }
}
