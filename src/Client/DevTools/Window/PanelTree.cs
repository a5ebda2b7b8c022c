/*
 * Builds the tab tree of the developers' window from one flat table of slash-separated paths.
 * Create makes a new root, then hands it the entries of List one by one, so the table alone
 * decides which panels exist and where they sit. Each call constructs new panels, except for the
 * console, which the caller supplies and may therefore already hold. The two sensor panels also
 * receive a callback that turns their device feature on or off.
 */
using Engine.Animation;
using Engine.Audio;
using Engine.Graphics;
using Engine.Input;
using Engine.UI.Fonts;
using KX.Utility;

namespace KX.DevTools;

/// <summary>All panels of the developers' window with their paths, in the order of their tabs. A group must come before the panels in it.</summary>
internal static class PanelTree
{
    public static DebugPanelRoot Create(DebugConsolePanel console)
    {
        var root = new DebugPanelRoot();
        // Keeps the order of the table, so a group is added before the entries whose paths begin
        // with its own.
        foreach (var (path, panel) in List(console)) root.AddPanel(path, panel);
        return root;
    }

    /// <summary>
    /// Nesting comes from the path alone: "Infomation/Input/Touch" belongs to the group
    /// "Infomation/Input", which itself belongs to "Infomation". Renaming a group therefore means
    /// changing the same prefix in all entries below it. The string given to a panel's constructor
    /// is separate from its path, as with "Input Touch" for the tab "Touch", so changing one leaves
    /// the other as it is.
    /// </summary>
    private static (string Path, DebugPanel Panel)[] List(DebugConsolePanel console) =>
    [
        ("Console", console),
        ("Hierarchy", new DebugHierarchyPanel()),

        ("Infomation", new DebugPanelGroup()),
        ("Infomation/System", new DebugInfomationPanel("System")),
        ("Infomation/Environment", new DebugInfomationPanel("Environment")),
        ("Infomation/Screen", new DebugInfomationPanel("Screen")),
        ("Infomation/Graphics", new DebugInfomationPanel("Graphics")),
        ("Infomation/Quality", new DebugQualityInfomationPanel()),
        ("Infomation/Input", new DebugPanelGroup()),
        ("Infomation/Input/Summary", new DebugInfomationPanel("Input Summary")),
        ("Infomation/Input/Touch", new DebugInfomationPanel("Input Touch")),
        ("Infomation/Input/Location", new DebugSensorInfomationPanel("Input Location", TurnLocation)),
        ("Infomation/Input/Acceleration", new DebugInfomationPanel("Input Acceleration")),
        ("Infomation/Input/Gyroscope", new DebugSensorInfomationPanel("Input Gyroscope", static isOn => Sensors.GyroscopeEnabled = isOn)),
        ("Infomation/Input/Compass", new DebugInfomationPanel("Input Compass")),
        ("Infomation/Other", new DebugPanelGroup()),
        ("Infomation/Other/Scene", new DebugInfomationPanel("Scene")),
        ("Infomation/Other/Path", new DebugInfomationPanel("Path")),
        ("Infomation/Other/Time", new DebugTimeInfomationPanel()),

        ("Profiler", new DebugPanelGroup()),
        ("Profiler/Summary", new DebugSummaryProfilerPanel()),
        ("Profiler/Memory", new DebugPanelGroup()),
        ("Profiler/Memory/All", new DebugMemoryProfilerPanel<EngineObject>("Object")),
        ("Profiler/Memory/Texture", new DebugMemoryProfilerPanel<Texture>("Texture")),
        ("Profiler/Memory/Mesh", new DebugMemoryProfilerPanel<Mesh>("Mesh")),
        ("Profiler/Memory/Material", new DebugMemoryProfilerPanel<Material>("Material")),
        ("Profiler/Memory/Shader", new DebugMemoryProfilerPanel<Shader>("Shader")),
        ("Profiler/Memory/AnimationClip", new DebugMemoryProfilerPanel<AnimationClip>("AnimationClip")),
        ("Profiler/Memory/AudioClip", new DebugMemoryProfilerPanel<AudioClip>("AudioClip")),
        ("Profiler/Memory/Font", new DebugMemoryProfilerPanel<Font>("Font")),
        ("Profiler/Memory/GameObject", new DebugMemoryProfilerPanel<GameObject>("GameObject")),
        ("Profiler/Memory/Component", new DebugMemoryProfilerPanel<Component>("Component")),
        ("Profiler/Object", new DebugObjectProfilerPanel()),
        ("Profiler/Asset", new DebugAssetPanel()),
        ("Profiler/Bundle", new DebugBundlePanel()),
        ("Profiler/Pool", new DebugPoolPanel()),
        ("Profiler/Collection", new DebugCollectionPanel()),
        ("Profiler/ObjectTransfer", new DebugObjectTransferPanel()),
        ("Profiler/Function", new DebugFunctionProfilerPanel()),
        ("Profiler/Counter", new DebugCounterPanel()),

        ("Setting", new DebugSettingPanel()),
    ];

    /// <summary>
    /// Passed as the callback of the location panel. Location needs a different call for each
    /// direction, whereas the gyroscope is a single property that a lambda can assign.
    /// </summary>
    private static void TurnLocation(bool isOn)
    {
        if (isOn) DeviceInfo.StartLocation(0, 0);
        else DeviceInfo.StopLocation();
    }
}
