using Engine.Physics;
using KX.Core;

namespace KX;

/// <summary>Base class of trigger areas that change the look of a scene when the hero enters. Their object must not move.</summary>
public abstract class AreaComponent : Behaviour
{
    private const int Polygon = 1;
    private const int Circle = 2;

    /// <summary>The shape: 1 for a polygon, 2 for a circle. Set automatically when the area has points or a radius.</summary>
    public int trigger = Circle;

    /// <summary>The distance in metres that the area extends above and below its object; 0 for any height.</summary>
    public float height;

    /// <summary>The radius of a circular area around its object, in metres.</summary>
    public float radius;

    /// <summary>The vertices of the polygon, as x and z in the local space of its object.</summary>
    public Vector2[] points = [];

    private IFlatShape? shape;

    public bool inRange { get; private set; }

    /// <summary>Called when the hero has entered.</summary>
    protected abstract void OnEnterArea();

    protected abstract void OnLeaveArea();

    protected override void OnEnable()
    {
        if (points.Length > 0) trigger = Polygon;
        else if (radius > 0) trigger = Circle;
        var place = Transform.Position;
        shape = trigger switch
        {
            Polygon when points.Length > 2 => new FlatPolygon(Array.ConvertAll(points, point => Flat(Transform.TransformPoint(new Vector3(point.X, 0, point.Y))))),
            Circle when radius > 0 => new FlatCircle(Flat(place), radius),
            _ => null,
        };
    }

    protected override void OnFrame()
    {
        if (shape is null || HeroTransforms.Agent.OrNull() is not { } hero) return;
        var place = hero.Position;
        bool isInside = shape.Contains(Flat(place)) && (height == 0 || MathF.Abs(place.Y - Transform.Position.Y) <= height);
        if (isInside == inRange) return;
        inRange = isInside;
        if (isInside) OnEnterArea();
        else OnLeaveArea();
    }

    protected override void OnDisable()
    {
        inRange = false;
        OnLeaveArea();
    }

    private static Vector2 Flat(Vector3 place) => new(place.X, place.Z);
}
