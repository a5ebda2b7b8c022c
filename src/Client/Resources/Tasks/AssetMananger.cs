using KX.Core;
namespace Framework;

/// <summary>The loaded assets, shared by reference count. Unused ones are unloaded after their cache time.</summary>
public static class AssetMananger
{
    /// <summary>A cache time that callers can choose: seconds to keep an asset after its last use.</summary>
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

    /// <summary>Requests an asset, and loads it unless it is loaded already.</summary>
    /// <param name="cacheTime">Seconds to keep the asset after its last use. The longest time of all requests applies.</param>
    public static BaseRequest Load(string path, bool async, Type type, float cacheTime)
    {
        var key = new TaskKey(path, type);
        bool isNew = !taskes.TryGetValue(key, out var task);
        if (isNew) taskes.Add(key, task = AssetTask.Create(path, type));
        task!.SetCache(cacheTime);

        // The request retains the task during the load: callbacks that run meanwhile may clear the memory.
        var request = new BaseRequest(task);
        if (isNew) task.Load(async);
        else if (!async) task.WaitForLoad();
        return request;
    }

    internal static AssetTask? FindTask(string path, Type type) => taskes.GetValueOrDefault(new TaskKey(path, type));

    public static void Update() => sweep.Run(force: false);

    /// <summary>Unloads all unused assets, whatever their cache time.</summary>
    public static void ClearMemory() => sweep.Run(force: true);
}
