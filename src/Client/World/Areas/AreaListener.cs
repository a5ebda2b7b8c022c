namespace KX.Manager;

/// <summary>Notifies a subscriber when a transform enters or leaves the areas of a layer.</summary>
internal sealed class AreaListener(
    int layerId, Transform transform, Action<Area>? actionAreaEnter, Action<Area>? actionAreaExit, Action<Area?, Area?>? actionAreaChanged, Action<Area>? actionAreaUnregister)
{
    /// <summary>The areas that the transform is in: at most one, unless the layer is additive.</summary>
    private readonly List<Area> inside = [];

    /// <summary>The layer with <see cref="LayerId"/>, whose areas are observed; null while there is none.</summary>
    private AreaLayer? areaLayer;

    private bool isUnregistered;

    public int LayerId => layerId;

    /// <summary>The first area that the transform is in; null outside all areas.</summary>
    private Area? Current => inside.Count > 0 ? inside[0] : null;

    public bool Follows([BareReference] Transform other) => ReferenceEquals(transform, other);

    public void Attach(AreaLayer layer) => areaLayer = layer;

    /// <summary>Calls the callbacks for areas entered or left since the last frame.</summary>
    public void Update()
    {
        if (areaLayer is not { } layer || !transform) return;
        var place = transform.Position;
        var point = new Vector2(place.X, place.Z);
        if (!layer.additive)
        {
            ChangeArea(layer.Find(point));
            return;
        }

        foreach (var area in layer.areas)
        {
            // A callback may have removed the layer.
            if (areaLayer != layer) return;
            bool isInside = area.Contains(point);
            if (isInside == inside.Contains(area)) continue;
            if (isInside) Enter(area);
            else Leave(area);
        }
    }

    /// <summary>Handles the removal of the layer: calls the callbacks for leaving its areas.</summary>
    public void Detach()
    {
        if (areaLayer is not { } layer) return;
        areaLayer = null;
        if (!layer.additive) ChangeArea(null);
        else while (inside.Count > 0) Leave(inside[0]);
    }

    /// <summary>Ends the subscription: calls <c>actionAreaUnregister</c> for each area that the transform is in.</summary>
    public void End()
    {
        (areaLayer, isUnregistered) = (null, true);
        foreach (var area in inside.ToArray())
        {
            inside.Remove(area);
            area.CountVisitor(enters: false);
            actionAreaUnregister?.Invoke(area);
        }
    }

    /// <summary>Changes the current area (null outside all areas), and calls the callbacks.</summary>
    private void ChangeArea(Area? area)
    {
        var (layer, lastArea) = (areaLayer, Current);
        if (area == lastArea) return;
        if (lastArea is not null) Leave(lastArea);
        // The callback may have removed the layer or unregistered the listener.
        if (areaLayer != layer) area = null;
        if (area is not null) Enter(area);
        if (!isUnregistered && Current == area) actionAreaChanged?.Invoke(area, lastArea);
    }

    private void Enter(Area area)
    {
        inside.Add(area);
        area.CountVisitor(enters: true);
        actionAreaEnter?.Invoke(area);
    }

    private void Leave(Area area)
    {
        inside.Remove(area);
        area.CountVisitor(enters: false);
        actionAreaExit?.Invoke(area);
    }
}
