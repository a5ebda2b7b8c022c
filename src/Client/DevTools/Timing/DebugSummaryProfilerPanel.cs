using Engine.Assets;
using Engine.Audio;
using Engine.Gui;
using Framework;
using KX.Core;
using KX.Manager;
using KX.Utility;
using FrameProfiler = Engine.Platform.Profiler;

namespace KX.DevTools;

/// <summary>An overview of the memory in use, with buttons to free it, and switches for the profilers.</summary>
public sealed class DebugSummaryProfilerPanel : DebugScrollPanel
{
    protected override void DrawContent()
    {
        Immediate.Label("<b>Profiler Information</b>");
        using (Immediate.Box()) DrawGame();
        Immediate.Label("<b>Lua</b>");
        using (Immediate.Box()) DrawLua();
        Immediate.Label("<b>Sound</b>");
        using (Immediate.Box())
        {
            DrawItem("Current Memory", Text(AudioClip.MemoryInUse));
            DrawItem("Max Memory", Text(AudioClip.MostMemoryUsed));
        }

        if (Immediate.Button("Clear Memory", height: DebugStyles.ButtonHeight)) ClearMemory();
    }

    /// <summary>Stops the frame capture when the window is hidden.</summary>
    public override void OnDisable() => FrameProfiler.StopCapture();

    private static void DrawGame()
    {
        DrawItem("Enabled", $"{FrameProfiler.Enabled}");
        EnableBinaryLog(DrawToggle("Enable Binary Log", FrameProfiler.IsCapturing));
        if (DrawItemButton("Mono Used Size", Text(MemoryUse.Managed), "GC Collect")) GC.Collect();
        DrawItem("Mono Heap Size", Text(MemoryUse.ManagedReserved));
        DrawItem("Total Allocated Memory", Text(MemoryUse.Process));
        DrawItem("Total Reserved Memory", Text(MemoryUse.ProcessReserved));

        int cacheTime = (int)ResourceManager.defaultAssetCacheTime;
        int wanted = IntSlider("Default Asset Cache Time", cacheTime, 0, 3600);
        if (wanted != cacheTime) ResourceManager.defaultAssetCacheTime = wanted;

        bool isShown = PrefsUtil.GetBool(UIManager.OverlayKey, false);
        if (DrawToggle("Frame Overlay Enabled", isShown) != isShown) ShowOverlay(!isShown);
    }

    private static void DrawLua()
    {
        DrawItem("Lua Destroyed Objects", $"{DebugToolUtil.GetLuaDestroyedObjectCount()}/{DebugToolUtil.GetLuaTotalObjectCount()}");
        if (DrawItemButton("Lua Memory Size", $"{DebugToolUtil.GetLuaMemoryMB():0.000} MB", "GC Collect")) DebugToolUtil.LuaGC();

        int pause = DebugToolUtil.luaGCPause, wantedPause = IntSlider("Lua GC Pause", pause, 100, 200);
        if (wantedPause != pause) DebugToolUtil.luaGCPause = wantedPause;
        int step = DebugToolUtil.luaGCStepmul, wantedStep = IntSlider("Lua GC Stepmul", step, 100, 1000);
        if (wantedStep != step) DebugToolUtil.luaGCStepmul = wantedStep;
    }

    /// <summary>Starts or stops the capture of frames in a new file, which the trace viewers of browsers can open.</summary>
    public static void EnableBinaryLog(bool enable)
    {
        if (enable == FrameProfiler.IsCapturing) return;
        if (enable) FrameProfiler.StartCapture($"{debugDir}Profiler_{DateTime.Now:yyyyMMdd_HHmmss}.json");
        else FrameProfiler.StopCapture();
    }

    /// <summary>Shows or hides the frame rate over the game, and saves this setting. Showing it minimizes this window, which covers it.</summary>
    private static void ShowOverlay(bool isShown)
    {
        Facade.GetManager<UIManager>().OrNull()?.SetProfilerOverlay(isShown);
        if (isShown) DebugTool.instance.minimize = true;
    }

    /// <summary>Frees unused script objects, then C# objects, then assets. The order matters: each can hold references to the next.</summary>
    private static void ClearMemory()
    {
        DebugToolUtil.LuaGC();
        GC.Collect();
        AssetStore.UnloadUnused();
    }

    private static string Text(long size) => $"{DebugToolUtil.ToMB(size):0.000} MB";
}
