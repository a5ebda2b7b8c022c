using System.Diagnostics;
using System.Runtime.CompilerServices;
using Engine.Graphics;
using Engine.Rendering;
using KX;

namespace Bench;

/// <summary>The sample game, which is packed at creation, with a temporary folder for the data that it saves.</summary>
internal sealed class PackedGame : IDisposable
{
    private readonly string kept = Directory.CreateTempSubdirectory("bench").FullName;

    public PackedGame()
    {
        string bin = Path.GetFullPath(AppContext.BaseDirectory);
        while (!Directory.Exists(Path.Combine(bin, "Packer"))) bin = Path.GetDirectoryName(bin)!;
        // The packer skips what is up to date.
        string folder = Path.GetFullPath($"{bin}/../bench/game");
        using (var packer = Process.Start("dotnet", [$"{bin}/Packer/release/Packer.dll", $"{bin}/../../game", folder, $"{bin}/Client/release"])) packer.WaitForExit();
        Folders.Packaged = folder;
        Folders.Lasting = kept;
    }

    /// <summary>Returns the folder into which `./play` packs the bundles, not the one that the constructor fills.</summary>
    /// <param name="here">The path of the calling source file, set by the compiler.</param>
    public static string FindBundles([CallerFilePath] string here = "") => Path.Combine(Path.GetDirectoryName(here)!, "../artifacts/game/bundles");

    /// <summary>Starts the game and runs it until the title screen is ready.</summary>
    public static void Boot()
    {
        Scenes.Create("Init");
        new GameObject("start").AddComponent<GlobalGenerator>();
        while (Scenes.Get("login") is not { IsLoaded: true } || Ask("return require('scene.scenes').isReady") is not true)
        {
            GameLoop.RunFrame(0.016);

            // The title opens when all of its shaders are compiled.
            RenderLoop.Render();
            Drawing.EndFrame();
        }
    }

    public static object? Ask(string script) => AppFacade.luaManager.DoString(script)!.FirstOrDefault();

    public void Dispose() => Directory.Delete(kept, recursive: true);
}
