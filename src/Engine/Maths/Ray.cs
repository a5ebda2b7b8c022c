namespace Engine.Maths;

/// <summary>A ray: an origin and a direction, usually of length 1.</summary>
[Exposed]
public readonly record struct Ray(Vector3 Origin, Vector3 Direction)
{
    public Vector3 GetPoint(float distance) => Origin + (Direction * distance);
}
