namespace Crafts.Shapes;

/// <summary>A circular cross-section of a tube: its centre and radius.</summary>
public readonly record struct Ring(float X, float Y, float Z, float Radius)
{
    public Vector3 Place => new(X, Y, Z);

    public static Ring At(Vector3 place, float radius) => new(place.X, place.Y, place.Z, radius);
}

public static class RingExtensions
{
    /// <summary>Adds a tube through cross-sections. A radius of 0 at either end makes a tip, any other a flat cap.</summary>
    public static MeshBuilder Tube(this MeshBuilder builder, int sides, params ReadOnlySpan<Ring> rings)
    {
        var (path, radii) = (new Vector3[rings.Length], new float[rings.Length]);
        for (int i = 0; i < rings.Length; i++) (path[i], radii[i]) = (rings[i].Place, rings[i].Radius);
        return builder.Sweep(path, radii, sides);
    }
}
