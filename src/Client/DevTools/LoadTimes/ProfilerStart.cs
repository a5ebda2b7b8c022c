using System.Collections;
using System.Text;
using Engine.Graphics;
using Engine.Gui;
using Framework;

namespace KX.Profiler;

/// <summary>
/// Measures the loading times of resources, and writes a line for each to a file. A button in its window starts it. In headless mode, it starts
/// at once, and quits the program at the end.
/// </summary>
public sealed class ProfilerStart : Behaviour
{
    private const string Extension = ".bundle";
    private const string Shaders = "shader/lib";
    private const float Pause = 0.3f;
    private const float RowHeight = 30, NameWidth = 260, NumberWidth = 120;

    private static readonly Rect windowRect = new(20, 20, 1000, 600);

    private readonly Dictionary<string, StreamWriter> writers = [];

    /// <summary>Whether a measurement is running. The scenes that it loads don't open the profiler again.</summary>
    public static bool isProfiling { get; private set; }

    public ProfilerData[] Data { get; set; } = [];

    protected override void OnFirstFrame()
    {
        // The scene may be loaded again, while the first instance continues.
        if (CustomProfilerManager.IsInit())
        {
            Destroy(GameObject);
            return;
        }

        CustomProfilerManager.Init();
        GameObject.KeepAcrossScenes(GameObject);
        // Loaded first, so that their cost isn't attributed to the first resource that uses them.
        CustomProfilerManager.resManager!.LoadBundleAsync(Shaders);
        // Without a display, the start button can't be pressed.
        if (Application.Options.Headless) StartRoutine(RunAlone());
    }

    protected override void OnFrame() => CustomProfilerManager.Update();

    protected override void OnDestroy() => CloseAllLog();

    // ---- The window ------------------------------------------------------------------------------------------

    protected override void OnGui()
    {
        if (isProfiling) return;
        Immediate.Matrix = Matrix4x4.CreateScale(GraphicsDevice.ScreenHeight / 720f);
        Immediate.Window(0, windowRect, Draw, "<b>PROFILER</b>");
    }

    private void Draw(int id)
    {
        using (Immediate.Row(height: RowHeight))
        {
            CustomProfilerManager.SetConfig(Immediate.Toggle(CustomProfilerManager.IsProfiler, "性能测试开关", NameWidth));
            Immediate.Label("采样时间(ms)", NumberWidth);
            Immediate.Label("正则表示式", Immediate.Fill);
            CustomProfilerManager.xstep = Math.Max(1, Immediate.NumberField(CustomProfilerManager.xstep, NumberWidth));
            CustomProfilerManager.zstep = Math.Max(1, Immediate.NumberField(CustomProfilerManager.zstep, NumberWidth));
        }

        foreach (var entry in Data)
        {
            using var row = Immediate.Row(height: RowHeight);
            entry.value = Immediate.Toggle(entry.value, entry.name, NameWidth);
            entry.interval = Math.Max(0, Immediate.NumberField(entry.interval, NumberWidth));
            entry.pattern = Immediate.TextField(entry.pattern);
        }

        if (Immediate.Button("开始", height: RowHeight)) StartRoutine(Begin());
    }

    // ---- Measurement -----------------------------------------------------------------------------------------

    public IEnumerator Begin()
    {
        isProfiling = true;
        foreach (var entry in Data.Where(CanMeasure)) yield return StartRoutine(Measure(entry));
        CustomProfilerManager.ClearTag();
        isProfiling = false;
        CloseAllLog();
    }

    /// <summary>
    /// Whether a group of resources is switched on and can be measured. Opens its result file. Errors are only logged, so that the other groups are
    /// still measured.
    /// </summary>
    private bool CanMeasure(ProfilerData entry)
    {
        if (!entry.value || !CustomProfilerManager.profilerTypes.ContainsKey(entry.type)) return false;
        try
        {
            entry.IsMath("");
            OpenLog(entry.log);
            return true;
        }
        catch (Exception exception) when (exception is ArgumentException or IOException or UnauthorizedAccessException)
        {
            Log.Error($"{entry.name} isn't measured: {exception.Message}");
            return false;
        }
    }

    private IEnumerator RunAlone()
    {
        yield return StartRoutine(Begin());
        CustomProfilerManager.SetConfig(false);
        Application.Quit("the load times are measured");
    }

    /// <summary>Returns the asset path and the name for a bundle path: "effect/1.prefab" and "1" for "effect/1.prefab.bundle".</summary>
    internal static (string Path, string Name) GetAssetPathAndName(string bundle)
    {
        string file = bundle[(bundle.LastIndexOf('/') + 1)..];
        // A bundle without a folder or a second extension keeps its path for both.
        return file.Length < bundle.Length && file.Split('.') is [var name, _, _, ..] ? (bundle.Replace(Extension, ""), name) : (bundle, bundle);
    }

    private IEnumerator Measure(ProfilerData entry)
    {
        var profiler = CustomProfilerManager.profilerTypes[entry.type];
        var writer = OpenLog(entry.log);
        foreach (var (path, name) in (BundleManager.manifest.OrNull()?.BundleNames ?? []).Select(GetAssetPathAndName).Where(bundle => entry.IsMath(bundle.Path)))
        {
            yield return profiler.Begin(path, name, entry.press);
            yield return new WaitSeconds(entry.interval / 1000f);
            profiler.End(writer);
            yield return new WaitSeconds(Pause);
            writer.Flush();
        }
    }

    // ---- Result files ----------------------------------------------------------------------------------------

    /// <summary>Returns the writer of a result file. The first call replaces the file of an earlier run.</summary>
    private StreamWriter OpenLog(string name)
    {
        if (writers.TryGetValue(name, out var known)) return known;
        return writers[name] = new StreamWriter(SafePath.Combine(Folders.Lasting, name), append: false, Encoding.UTF8) { NewLine = "\n" };
    }

    private void CloseAllLog()
    {
        foreach (var writer in writers.Values) writer.Dispose();
        writers.Clear();
    }
}
