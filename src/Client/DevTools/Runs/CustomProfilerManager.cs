using Addons.Pooling;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace KX.Profiler;

/// <summary>Knows whether this run measures what resources cost, in place of playing.</summary>
public static class CustomProfilerManager
{
    private const string SettingName = "doProfiler";

    private static bool doProfiler;

    public static bool IsProfiler => doProfiler;

    /// <summary>Loads what is measured.</summary>
    public static ResourcesManager? resManager { get; private set; }

    public static void ReadConfig() => doProfiler = PrefsUtil.GetBool(SettingName, false);

    /// <summary>Decides about the next run.</summary>
    public static void SetConfig(bool value)
    {
        if (value == doProfiler) return;
        doProfiler = value;
        PrefsUtil.SetBool(SettingName, value);
    }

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
}
