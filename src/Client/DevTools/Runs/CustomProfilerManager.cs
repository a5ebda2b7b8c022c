using Addons.Pooling;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX.Profiler;

/// <summary>Knows whether this run measures what resources cost, in place of playing, and who measures which kind.</summary>
[Exposed]
public static class CustomProfilerManager
{
    private const string SettingName = "doProfiler";
    private const string Tag = "___ID";

    private static bool doProfiler;

    public static bool IsProfiler => doProfiler;

    /// <summary>Loads what is measured.</summary>
    public static ResourcesManager? resManager { get; private set; }

    /// <summary>How far apart copies stand in a field of them.</summary>
    public static int xstep { get; set; } = 10;

    public static int zstep { get; set; } = 10;

    public static Dictionary<RES_TYPE, BaseProfiler> profilerTypes { get; } = [];

    /// <summary>The number of the resource that is measured.</summary>
    public static int Frame { get; private set; }

    /// <summary>Marks the frames of a resource in a capture of the frame profiler.</summary>
    public static string ProfilerTag { get; private set; } = "";

    // ---- The switch ------------------------------------------------------------------------------------------

    public static void ReadConfig() => doProfiler = PrefsUtil.GetBool(SettingName, false);

    /// <summary>Decides about the next run.</summary>
    [Exposed]
    public static void SetConfig(bool value)
    {
        if (value == doProfiler) return;
        doProfiler = value;
        PrefsUtil.SetBool(SettingName, value);
    }

    // ---- The run ---------------------------------------------------------------------------------------------

    /// <summary>Brings up only the managers that loading needs.</summary>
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

    /// <summary>People in parts are described by tables of the scripts, which don't run here.</summary>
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
