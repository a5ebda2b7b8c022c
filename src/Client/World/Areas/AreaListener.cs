namespace KX.Manager;

/// <summary>Somebody who hears in which areas of a layer a transform is.</summary>
internal sealed class AreaListener(
    int layerId, Transform transform, Action<Area>? actionAreaEnter, Action<Area>? actionAreaExit, Action<Area?, Area?>? actionAreaChanged, Action<Area>? actionAreaUnregister)
{
    /// <summary>At most one, unless the layer is additive.</summary>
    private readonly List<Area> inside = [];

    /// <summary>Null while no layer has the number.</summary>
    private AreaLayer? areaLayer;

    public int LayerId => layerId;

    public bool Follows([BareReference] Transform other) => ReferenceEquals(transform, other);

    public void Attach(AreaLayer layer) => areaLayer = layer;

    /// <summary>Tells what has changed since the last frame. What is told may take the layer away.</summary>
    public void Update()
    {
        if (areaLayer is not { } layer || !transform) return;
        var place = transform.Position;
        var point = new Vector2(place.X, place.Z);
        if (!layer.additive)
        {
            GoTo(layer.Find(point));
            return;
        }

        foreach (var area in layer.areas)
        {
            if (areaLayer != layer) return;
            bool isInside = area.Contains(point);
            if (isInside == inside.Contains(area)) continue;
            if (isInside) Enter(area);
            else Leave(area);
        }
    }

    /// <summary>The layer goes.</summary>
    public void Detach()
    {
        if (areaLayer is not { } layer) return;
        areaLayer = null;
        if (!layer.additive) GoTo(null);
        else while (inside.Count > 0) Leave(inside[0]);
    }

    /// <summary>It doesn't listen any more.</summary>
    public void End()
    {
        areaLayer = null;
        foreach (var area in inside.ToArray())
        {
            inside.Remove(area);
            area.Visit(comes: false);
            actionAreaUnregister?.Invoke(area);
        }
    }

    private void GoTo(Area? area)
    {
        var lastArea = inside.Count > 0 ? inside[0] : null;
        if (area == lastArea) return;
        if (lastArea is not null) Leave(lastArea);
        if (area is not null) Enter(area);
        actionAreaChanged?.Invoke(area, lastArea);
    }

    private void Enter(Area area)
    {
        inside.Add(area);
        area.Visit(comes: true);
        actionAreaEnter?.Invoke(area);
    }

    private void Leave(Area area)
    {
        inside.Remove(area);
        area.Visit(comes: false);
        actionAreaExit?.Invoke(area);
    }
}
