using Engine.Physics;
using KX.Core;

namespace KX;

/// <summary>A place in a scene that looks otherwise while the hero is in it. Its outline lies flat, and its object has to stand still.</summary>
public abstract class AreaComponent : Behaviour
{
    private const int Polygon = 1;
    private const int Circle = 2;

    /// <summary>1 the outline, 2 the circle. What the volume has says so by itself.</summary>
    public int trigger = Circle;

    /// <summary>How far above and below its object the hero counts; 0 for any height.</summary>
    public float height;

    /// <summary>The circle around its object.</summary>
    public float radius;

    /// <summary>The corners of the outline, as x and z of its object's own space.</summary>
    public Vector2[] points = [];

    private IFlatShape? shape;

    public bool inRange { get; private set; }

    /// <summary>The hero has come in.</summary>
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
