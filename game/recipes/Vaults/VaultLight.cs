namespace Recipes.Vaults;

/// <summary>Computes the light map of a vault: cool ambient light, warm light from the flames, and a fixed light in doorways.</summary>
/// <param name="bodies">The triangles that cast shadows, three vertices each.</param>
internal sealed class VaultLight(IReadOnlyList<Vector3> bodies, IReadOnlyList<Vector3> flames, IReadOnlyList<Doorway> doorways)
{
    private const float FlameSize = 0.22f;

    private static readonly Vector3 cool = new(0.13f, 0.19f, 0.33f);
    private static readonly Vector3 warm = new(7, 3.1f, 1);

    private readonly TriangleTree tree = new([.. bodies]);

    public Vector3[] Find(Vector3[] places, Vector3[] facings)
    {
        float[] open = AmbientOcclusionBaker.Bake(tree, places, facings, reach: 4, rays: 64, onGround: false);
        var light = new Vector3[places.Length];
        Parallel.For(0, places.Length, i =>
        {
            var found = cool * (0.25f + (0.75f * open[i]));
            foreach (var flame in flames) found += warm * (FromFlame(flame, places[i], facings[i]) + (0.006f * open[i] / (1 + (Vector3.DistanceSquared(flame, places[i]) * 0.05f))));
            foreach (var doorway in doorways) found = doorway.Blend(found, places[i], facings[i]);
            light[i] = found;
        });
        return light;
    }

    /// <summary>Returns how much light a surface gets from a flame. The flame is sampled at several points, for shadows with soft edges.</summary>
    private float FromFlame(Vector3 flame, Vector3 place, Vector3 facing)
    {
        var start = place + (facing * 0.02f);
        float sum = 0;
        foreach (var offset in (ReadOnlySpan<Vector3>)[Vector3.UnitY, new(0.9f, -0.3f, 0), new(-0.45f, -0.3f, 0.8f), new(-0.45f, -0.3f, -0.8f)])
        {
            var way = flame + (offset * FlameSize) - start;
            float distance = way.Length(), slant = Vector3.Dot(way, facing) / distance;
            if (slant > 0 && !tree.Meets(new Ray(start, way / distance), distance)) sum += slant / (2.5f + (distance * distance));
        }

        return sum / 4;
    }
}
