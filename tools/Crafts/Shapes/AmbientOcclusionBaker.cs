namespace Crafts.Shapes;

/// <summary>Bakes ambient occlusion: computes how much light from all sides reaches positions, past surrounding surfaces and the ground.</summary>
public static class AmbientOcclusionBaker
{
    /// <summary>Returns the fraction of light that reaches each position.</summary>
    /// <param name="reach">Maximum distance of surfaces that occlude, in metres.</param>
    /// <param name="rays">The number of rays from each position in all directions; those into the surface are skipped.</param>
    /// <param name="onGround">Whether there is ground at height 0, which occludes too.</param>
    public static float[] Bake(TriangleTree tree, Vector3[] places, Vector3[] normals, float reach, int rays, bool onGround)
    {
        var directions = SpreadDirections(rays);

        // Most triangle corners share their position and normal with others.
        var spots = places.Zip(normals).Distinct().ToArray();
        float[] light = new float[spots.Length];
        Parallel.For(0, spots.Length, i => light[i] = LightAt(spots[i].First, spots[i].Second, tree, directions, reach, onGround));
        var found = new Dictionary<(Vector3, Vector3), float>(spots.Length);
        for (int i = 0; i < spots.Length; i++) found.Add(spots[i], light[i]);
        return [.. places.Zip(normals, (place, normal) => found[(place, normal)])];
    }

    /// <summary>Returns directions that are evenly distributed over a sphere.</summary>
    public static Vector3[] SpreadDirections(int count)
    {
        var directions = new Vector3[count];
        for (int i = 0; i < count; i++)
        {
            float height = 1 - (((2 * i) + 1f) / count), side = MathF.Sqrt(1 - (height * height));
            var (sin, cos) = MathF.SinCos(i * 2.3999632f);
            directions[i] = new Vector3(cos * side, height, sin * side);
        }

        return directions;
    }

    private static float LightAt(Vector3 place, Vector3 normal, TriangleTree tree, Vector3[] directions, float reach, bool onGround)
    {
        float reached = 0, all = 0;
        var start = place + (normal * 0.01f);
        foreach (var direction in directions)
        {
            float weight = Vector3.Dot(direction, normal);
            if (weight <= 0) continue;
            all += weight;
            bool meetsGround = onGround && direction.Y < 0 && -start.Y / direction.Y < reach;
            if (!meetsGround && !tree.Meets(new Ray(start, direction), reach)) reached += weight;
        }

        return all > 0 ? reached / all : 1;
    }
}
