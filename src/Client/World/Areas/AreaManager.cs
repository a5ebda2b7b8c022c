using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

/// <summary>Tells the scripts who enters and leaves their areas of the map. Heights don't count.</summary>
[Exposed]
public class AreaManager : View
{
    private const string TAG = "AreaManager";

    private readonly Dictionary<int, AreaLayer> layers = [];

    /// <summary>Replaced and never changed: who hears something may register others, or go.</summary>
    private AreaListener[] listeners = [];

    private Transform? root;

    /// <summary>All layers stand below it, in whatever scene one is.</summary>
    [Exposed]
    public Transform areaRoot
    {
        get
        {
            if (this.root) return this.root;
            var root = new GameObject("AreaRoot");
            GameObject.KeepAcrossScenes(root);
            return this.root = root.Transform;
        }
    }

    /// <param name="data">{ name, additive, areas }, with an area as { shape = 1, center, radius, content } or { shape = 2, points, content }.</param>
    [Exposed]
    public void CreateAreaLayer(int layerId, LuaTable data)
    {
        if (layers.ContainsKey(layerId))
        {
            GameLog.LogError(TAG, $"AreaLayer already exist! layerId = {layerId}");
            return;
        }

        var layer = layers[layerId] = new AreaLayer(layerId, data, areaRoot);
        foreach (var listener in listeners)
            if (listener.LayerId == layerId) listener.Attach(layer);
    }

    [Exposed]
    public void RemoveAreaLayer(int layerId)
    {
        if (!layers.Remove(layerId, out var layer)) return;
        EngineObject.Destroy(layer.root);
        foreach (var listener in listeners)
            if (listener.LayerId == layerId) listener.Detach();
    }

    /// <summary>The first area of a layer that a place lies in.</summary>
    [Exposed] public Area? CastAreaLayerById(int layerId, Vector3 position) => layers.GetValueOrDefault(layerId)?.Find(new Vector2(position.X, position.Z));

    /// <summary>Has somebody hear where a transform is, also in a layer that is still to come.</summary>
    /// <param name="actionAreaChanged">Gets the new area and the old one, either of which may be missing.</param>
    /// <param name="actionAreaUnregister">Gets the areas that it was in when it stopped listening.</param>
    [Exposed]
    public void RegisterListener(
        int layerId, Transform transform, Action<Area>? actionAreaEnter, Action<Area>? actionAreaExit, Action<Area?, Area?>? actionAreaChanged, Action<Area>? actionAreaUnregister)
    {
        var listener = new AreaListener(layerId, transform, actionAreaEnter, actionAreaExit, actionAreaChanged, actionAreaUnregister);
        if (layers.TryGetValue(layerId, out var layer)) listener.Attach(layer);
        listeners = [.. listeners, listener];
    }

    [Exposed]
    public void UnregisterListener(int layerId, Transform transform)
    {
        var gone = Array.FindAll(listeners, listener => listener.LayerId == layerId && listener.Follows(transform));
        listeners = [.. listeners.Except(gone)];
        foreach (var listener in gone) listener.End();
    }

    protected override void OnFrame()
    {
        foreach (var listener in listeners) listener.Update();
    }
}
