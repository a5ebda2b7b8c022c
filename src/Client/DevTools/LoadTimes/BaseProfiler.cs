using System.Collections;
using System.Globalization;
using Engine.Assets;
using Engine.Maths;
using Framework;

namespace KX.Profiler;

/// <summary>Measures how long each resource takes to load, to set up and to release. The unload that follows isn't measured.</summary>
public abstract class BaseProfiler
{
    private const float Settling = 0.1f;

    /// <summary>The world position of the measured object.</summary>
    protected static readonly Vector3 Stage = new(0, 0, 35);

    private readonly List<GameObject> objs = [];
    private double loadTime, iniTime;
    private string name = "", bundlePath = "";
    private bool press;

    protected BaseRequest? request { get; private set; }

    protected GameObject? gameObject { get; set; }

    /// <summary>Measures the time to load a resource, and the time to create its object.</summary>
    /// <param name="press">Whether to create a grid of copies as well, as a stress test. Their creation is measured, too.</param>
    public IEnumerator Begin(string path, string name, bool press)
    {
        (bundlePath, this.name, this.press) = (path, name, press);
        CustomProfilerManager.BeginResource();
        yield return new WaitSeconds(Settling);

        double start = Time.RealTime;
        request = Load(path);
        while (request is { isDone: false }) yield return null;
        loadTime = Time.RealTime - start;
        yield return null;

        start = Time.RealTime;
        yield return SetUp();
        if (press && gameObject) SpawnField(gameObject);
        iniTime = Time.RealTime - start;
        yield return null;
    }

    /// <summary>Releases the resource, and writes the measured values as a line of comma-separated values.</summary>
    public void End(TextWriter writer)
    {
        object[] more = [.. Figures()];
        TakeDown();
        EngineObject.DestroyNow(gameObject);
        gameObject = null;
        foreach (var copy in objs) EngineObject.DestroyNow(copy);
        objs.Clear();

        double start = Time.RealTime;
        request?.Dispose();
        request = null;
        double releaseTime = Time.RealTime - start;
        AssetStore.UnloadUnused();
        GC.Collect();
        writer.WriteLine(string.Join(',', [CustomProfilerManager.Frame, press, name, bundlePath, Milliseconds(loadTime), Milliseconds(iniTime), Milliseconds(releaseTime), 0, 0, .. more]));
    }

    protected virtual BaseRequest? Load(string path) =>
        CustomProfilerManager.resManager!.LoadAsset(path, typeof(GameObject), ResourceManager.DefaultCacheTime);

    /// <summary>Creates the object from the loaded resource: at once, or by the returned routine if that takes several frames.</summary>
    protected virtual IEnumerator? SetUp()
    {
        if (request?.gameObject is not { } template) return null;
        gameObject = GameObject.Instantiate(template);
        gameObject.Transform.Position = Stage;
        return null;
    }

    protected virtual void TakeDown()
    {
    }

    /// <summary>Returns additional values for this type of resource, which are written last. Called before the resource is released.</summary>
    protected virtual IEnumerable<object> Figures() => [];

    protected static string Megabytes(long size) => InvariantNumbers.Text(size / (float)(1 << 20));

    private static string Milliseconds(double seconds) => ((int)(seconds * 1000)).ToString(CultureInfo.InvariantCulture);

    private void SpawnField(GameObject template)
    {
        for (int x = -30; x <= 30; x += CustomProfilerManager.xstep)
        {
            for (int z = 40; z <= 100; z += CustomProfilerManager.zstep)
            {
                var copy = GameObject.Instantiate(template);
                copy.Transform.SetPositionAndRotation(new Vector3(x, 0, z), Quaternion.Identity);
                objs.Add(copy);
            }
        }
    }
}
