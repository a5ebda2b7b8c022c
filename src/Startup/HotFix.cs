using System.Reflection;
using Engine.Assets;
using Startup;

namespace KX.Utility;

/// <summary>Loads and starts the game's own code, and lets the startup code call into it.</summary>
public static class HotFix
{
    private const string EntryType = "KX.GlobalGenerator";
    private const string FirstScene = "Init";

    /// <summary>
    /// Waits for the update of the game's code, loads the code, and starts it in the first scene. Returns without starting it when the
    /// player quits meanwhile. Throws a <see cref="PlatformException"/> when the code is missing or damaged.
    /// </summary>
    /// <param name="update">The update, which has been running in the background since the program's start.</param>
    public static void Start(CodeUpdate update)
    {
        Scenes.Create(FirstScene);
        var splash = SplashVideo.Begin();
        if (!update.Finish()) return;
        string code = GameCode.FindNewest();
        Edition.BeginTrial();
        var assembly = GameAssembly.Load(code);
        var entry = assembly.GetType(EntryType) ?? throw new PlatformException($"The game in {assembly.Location} has no {EntryType} to start with. Install it anew.");
        JitWarmUp.Start(assembly);
        AssetPreloader.Begin(Path.Combine(Folders.Cache, "assets"));
        if (splash && !Application.RunUntil(() => splash.IsOver)) return;
        EngineObject.Destroy(splash.OrNull()?.GameObject);
        new GameObject(entry.Name).AddComponent(entry);
    }

    /// <summary>Calls a public method of a component by its name, since the component's type is only known to the game's own code.</summary>
    public static object? InvokeComponent(Component component, string method, params object?[] arguments)
    {
        const BindingFlags anyPublic = BindingFlags.Public | BindingFlags.Instance | BindingFlags.InvokeMethod;
        return component.GetType().InvokeMember(method, anyPublic, null, component, arguments);
    }
}
