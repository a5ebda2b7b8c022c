using Engine.Assets;
using Engine.Audio;
using Engine.Gui;
using Framework;
using KX.Core;
using KX.Manager;
using KX.Utility;
using FrameProfiler = Engine.Platform.Profiler;

namespace KX.DevTools;

/// <summary>The memory of the game on one page, with what frees it, and the switches of what measures.</summary>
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

    /// <summary>The frames that are captured end with the window.</summary>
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

    /// <summary>Writes every frame into a file that the trace viewers of browsers open; each time a new one.</summary>
    public static void EnableBinaryLog(bool enable)
    {
        if (enable == FrameProfiler.IsCapturing) return;
        if (enable) FrameProfiler.StartCapture($"{debugDir}Profiler_{DateTime.Now:yyyyMMdd_HHmmss}.json");
        else FrameProfiler.StopCapture();
    }

    /// <summary>Whoever switches it on wants to see it.</summary>
    private static void ShowOverlay(bool isShown)
    {
        Facade.GetManager<UIManager>().OrNull()?.SetProfilerOverlay(isShown);
        if (isShown) DebugTool.instance.minimize = true;
    }

    /// <summary>First the scripts: what they let go of can then be collected, and what that held be unloaded.</summary>
    private static void ClearMemory()
    {
        DebugToolUtil.LuaGC();
        GC.Collect();
        AssetStore.UnloadUnused();
    }

    private static string Text(long size) => $"{DebugToolUtil.ToMB(size):0.000} MB";
}
