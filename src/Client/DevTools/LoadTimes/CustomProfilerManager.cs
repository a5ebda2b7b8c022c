using Addons.Pooling;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX.Profiler;

/// <summary>The profiler mode: the program measures the cost of resources, instead of running the game.</summary>
[Exposed]
public static class CustomProfilerManager
{
    private const string SettingName = "doProfiler";
    private const string Tag = "___ID";

    private static bool doProfiler;

    public static bool IsProfiler => doProfiler;

    /// <summary>The manager that loads the measured resources; null before <see cref="InitResManager"/>.</summary>
    public static ResourcesManager? resManager { get; private set; }

    /// <summary>The distance in metres between the copies in a stress test, along the x axis.</summary>
    public static int xstep { get; set; } = 10;

    /// <summary>The distance in metres between the copies in a stress test, along the z axis.</summary>
    public static int zstep { get; set; } = 10;

    public static Dictionary<RES_TYPE, BaseProfiler> profilerTypes { get; } = [];

    /// <summary>The number of the measured resource, not of a frame. Counted from 1 over all groups.</summary>
    public static int Frame { get; private set; }

    /// <summary>
    /// The name of the profiler region for the measured resource. Contains the resource's number (<see cref="Frame"/>), or -1 after the last one.
    /// </summary>
    public static string ProfilerTag { get; private set; } = "";

    // ---- Setting ---------------------------------------------------------------------------------------------

    public static void ReadConfig() => doProfiler = PrefsUtil.GetBool(SettingName, false);

    /// <summary>Switches the profiler mode on or off for later starts. A running game or measurement continues.</summary>
    [Exposed]
    public static void SetConfig(bool value)
    {
        if (value == doProfiler) return;
        doProfiler = value;
        PrefsUtil.SetBool(SettingName, value);
    }

    // ---- Measurement -----------------------------------------------------------------------------------------

    /// <summary>Creates only the managers that are needed to load resources. Further calls do nothing.</summary>
    public static void InitResManager(Facade facade)
    {
        if (resManager) return;
        facade.AddManager(typeof(ResourcesManager));
        facade.AddManager(typeof(AsyncRequestManager));
        facade.AddManager(typeof(SpawnPool));
        resManager = Facade.GetManager<ResourcesManager>();
        resManager.handler = new ResourcesManagerHandler { PrefersPatchedBundles = true };
        resManager.InitResourcesManager();
    }

    public static bool IsInit() => profilerTypes.Count > 0;

    /// <summary>Registers the profilers, and removes the limit of the frame rate.</summary>
    public static void Init()
    {
        // Modular characters have no profiler: script tables describe them, and no scripts run during a measurement.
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
