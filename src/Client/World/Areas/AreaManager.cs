using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Manager;

/// <summary>Notifies scripts when a transform enters or leaves their areas of the map. Heights are ignored.</summary>
[Exposed]
public class AreaManager : View
{
    private const string TAG = "AreaManager";

    private readonly Dictionary<int, AreaLayer> layers = [];

    /// <summary>
    /// The registered listeners. The array is replaced rather than modified, since callbacks may register and unregister listeners.
    /// </summary>
    private AreaListener[] listeners = [];

    private Transform? root;

    /// <summary>The parent of all area layers. It is kept when the scene changes.</summary>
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

    /// <summary>Creates a layer of areas, unless there is one with this id.</summary>
    /// <param name="data">
    /// { name, additive, areas }. An area is a circle { shape = 1, center = { x, y, z }, radius, content } or a polygon
    /// { shape = 2, points = { { x, z }, … }, content }.
    /// </param>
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

    /// <summary>Returns the first area of a layer that contains a position, or null.</summary>
    [Exposed] public Area? CastAreaLayerById(int layerId, Vector3 position) => layers.GetValueOrDefault(layerId)?.Find(new Vector2(position.X, position.Z));

    /// <summary>Registers callbacks for the areas that a transform enters and leaves. The layer may be created later.</summary>
    /// <param name="actionAreaChanged">Gets the new area and the previous one, either of which may be null. Not called in an additive layer.</param>
    /// <param name="actionAreaUnregister">Gets each area that the transform was in when the listener was unregistered.</param>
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
        var unregistered = Array.FindAll(listeners, listener => listener.LayerId == layerId && listener.Follows(transform));
        listeners = [.. listeners.Except(unregistered)];
        foreach (var listener in unregistered) listener.End();
    }

    protected override void OnFrame()
    {
        foreach (var listener in listeners) listener.Update();
    }
}
