using Engine.Physics;
using Scripting;

namespace KX.Manager;

/// <summary>A layer of areas. In an additive layer, a transform can be in several areas at once; otherwise, only the first counts.</summary>
internal sealed class AreaLayer
{
    private const int CIRCLE_AREA_SHAPE = 1;
    private const int POLYGEN_AREA_SHAPE = 2;

    /// <summary>Creates a layer and its areas from a script's table.</summary>
    /// <param name="data">The layer's "name", whether it is "additive", and its "areas", each as a table.</param>
    public AreaLayer(int layerId, LuaTable data, Transform parent)
    {
        (this.layerId, additive) = (layerId, data.Get("additive", false));
        root = new GameObject(data.Get("name", ""));
        root.Transform.SetParent(parent);
        using var entries = data.Get<LuaTable>("areas");
        var found = new List<Area>();
        for (int i = 1; entries?.Get<LuaTable>(i) is { } entry; i++)
        {
            using (entry)
                if (ShapeOf(entry) is { } shape) found.Add(new Area(layerId, i, entry.Get<string>("content"), shape));
        }

        areas = [.. found];
    }

    public int layerId { get; }

    public bool additive { get; }

    /// <summary>An empty game object with the layer's name. It shows the layer to developers in the object tree.</summary>
    public GameObject root { get; }

    public Area[] areas { get; }

    public Area? Find(Vector2 point)
    {
        foreach (var area in areas)
            if (area.Contains(point)) return area;
        return null;
    }

    private static IFlatShape? ShapeOf(LuaTable entry)
    {
        switch (entry.Get("shape", 0))
        {
            case CIRCLE_AREA_SHAPE:
                var center = entry.Get<Vector3>("center");
                return new FlatCircle(new Vector2(center.X, center.Z), entry.Get("radius", 1f));
            case POLYGEN_AREA_SHAPE:
                var corners = new List<Vector2>();
                using (var points = entry.Get<LuaTable>("points"))
                    for (int i = 1; i <= (points?.Length ?? 0); i++) corners.Add(points!.Get<Vector2>(i));
                return new FlatPolygon([.. corners]);
            default:
                return null;
        }
    }
}
