using KX.Core;
namespace Framework;

/// <summary>Keeps the loaded assets, so that all who want the same one share it, and drops those that nobody needs.</summary>
public static class AssetMananger
{
    /// <summary>Seconds for which callers may ask an asset to be kept when nobody uses it.</summary>
    public const float shortCacheTime = 60;
    public const float longCacheTime = 600;

    public static readonly Dictionary<TaskKey, AssetTask> taskes = [];

    private static readonly UnusedTaskCollector<TaskKey, AssetTask> sweep = new(taskes);

    static AssetMananger() => Facade.Over += taskes.Clear;

    internal static bool IsLoading
    {
        get
        {
            foreach (var task in taskes.Values)
                if (!task.isDone) return true;
            return false;
        }
    }

    /// <param name="cacheTime">Seconds to keep the asset when nobody uses it any more. The longest wish counts.</param>
    public static BaseRequest Load(string path, bool async, Type type, float cacheTime)
    {
        var key = new TaskKey(path, type);
        bool isNew = !taskes.TryGetValue(key, out var task);
        if (isNew) taskes.Add(key, task = AssetTask.Create(path, type));
        task!.SetCache(cacheTime);

        // The request holds the task while it loads: actions that run meanwhile may clear the memory.
        var request = new BaseRequest(task);
        if (isNew) task.Load(async);
        else if (!async) task.WaitForLoad();
        return request;
    }

    internal static AssetTask? FindTask(string path, Type type) => taskes.GetValueOrDefault(new TaskKey(path, type));

    public static void Update() => sweep.Run(force: false);

    /// <summary>Drops all that nobody uses, however long it was to be kept.</summary>
    public static void ClearMemory() => sweep.Run(force: true);
}
