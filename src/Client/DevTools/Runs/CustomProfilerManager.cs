using Addons.Pooling;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX.Profiler;

/// <summary>
/// The profiler mode, in which the program measures the cost of resources instead of running the game, and the profiler for each type of
/// resource.
/// </summary>
[Exposed]
public static class CustomProfilerManager
{
    private const string SettingName = "doProfiler";
    private const string Tag = "___ID";

    private static bool doProfiler;

    public static bool IsProfiler => doProfiler;

    /// <summary>Loads the measured resources.</summary>
    public static ResourcesManager? resManager { get; private set; }

    /// <summary>The distances between the copies in a grid of them.</summary>
    public static int xstep { get; set; } = 10;

    public static int zstep { get; set; } = 10;

    public static Dictionary<RES_TYPE, BaseProfiler> profilerTypes { get; } = [];

    /// <summary>The index of the measured resource.</summary>
    public static int Frame { get; private set; }

    /// <summary>Marks the frames of a resource in a capture of the frame profiler.</summary>
    public static string ProfilerTag { get; private set; } = "";

    // ---- Setting ---------------------------------------------------------------------------------------------

    public static void ReadConfig() => doProfiler = PrefsUtil.GetBool(SettingName, false);

    /// <summary>Sets whether the next run of the program is in profiler mode.</summary>
    [Exposed]
    public static void SetConfig(bool value)
    {
        if (value == doProfiler) return;
        doProfiler = value;
        PrefsUtil.SetBool(SettingName, value);
    }

    // ---- Measurement -----------------------------------------------------------------------------------------

    /// <summary>Creates only the managers that are needed to load resources.</summary>
    public static void InitResManager(Facade facade)
    {
        if (resManager) return;
        facade.AddManager(typeof(ResourcesManager));
        facade.AddManager(typeof(AsyncRequestManager));
        facade.AddManager(typeof(SpawnPool));
        resManager = Facade.GetManager<ResourcesManager>();
        resManager.handler = new ResourcesManagerHandler { IsMeasured = true };
        resManager.InitResourcesManager();
    }

    public static bool IsInit() => profilerTypes.Count > 0;

    /// <summary>
    /// Registers the profilers. There is none for characters composed of parts: script tables describe those, and no scripts run in this
    /// mode.
    /// </summary>
    public static void Init()
    {
        profilerTypes[RES_TYPE.RT_EFFECT] = new EffectProfiler();
        profilerTypes[RES_TYPE.RT_MODEL] = new ModelProfiler();
        profilerTypes[RES_TYPE.RT_SIMPLE_MODEL] = new SimpleModelProfiler();
        profilerTypes[RES_TYPE.RT_LEVEL] = new LevelProfiler();
        Time.FrameCap = 0;
    }

    internal static void BeginResource() => ProfilerTag = $"{Tag}{++Frame}{Tag}";

    public static void ClearTag() => ProfilerTag = $"{Tag}-1{Tag}";

    public static void Update()
    {
        if (ProfilerTag.Length > 0) Engine.Platform.Profiler.Region(ProfilerTag).Dispose();
    }
}
