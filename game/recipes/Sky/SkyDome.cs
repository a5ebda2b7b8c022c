using Engine.Graphics;

namespace Recipes.Sky;

/// <summary>A hemisphere for layers of the sky. Texture coordinates: x runs once around it, y from 0.5 at the horizon to 1 at the zenith.</summary>
public sealed class SkyDome : Recipe<Mesh>
{
    private const int Around = 32;

    /// <summary>Heights of the rings above the horizon in degrees: closer together near the horizon. The dome is open at the zenith.</summary>
    private static readonly float[] heights = [-2, 4, 10, 18, 28, 42, 60, 86];

    protected override Mesh Build(RecipeContext context)
    {
        var (places, uvs, corners) = (new List<Vector3>(), new List<Vector2>(), new List<int>());
        for (int i = 0; i <= Around; i++)
        {
            for (int k = 0; k < heights.Length; k++)
            {
                places.Add(Heavens.DirectionOf(360f * i / Around, heights[k]));
                uvs.Add(new Vector2((float)i / Around, 0.5f + (heights[k] / 180)));
                if (i == 0 || k == 0) continue;
                int at = places.Count - 1, before = at - heights.Length;
                corners.AddRange([before - 1, before, at, before - 1, at, at - 1]);
            }
        }

        var mesh = new Mesh { Name = nameof(SkyDome), Vertices = [.. places], Uvs = [.. uvs], Bounds = Heavens.Bounds };
        mesh.SetTriangles([.. corners]);
        return mesh;
    }
}

/// <summary>Helpers for the recipes of the sky: directions, the density of the Milky Way, and the bounds of meshes.</summary>
internal static class Heavens
{
    /// <summary>The pole of the Milky Way's great circle, chosen so that the Milky Way rises over the ruin in the north.</summary>
    private static readonly Vector3 pole = DirectionOf(252, 20);

    /// <summary>The bounds of sky meshes, large enough to prevent culling.</summary>
    public static Bounds Bounds => new(new Vector3(-500), new Vector3(500));

    /// <summary>Returns the unit vector for an azimuth and a height above the horizon, in degrees.</summary>
    /// <param name="azimuth">0 is north, 90 east.</param>
    public static Vector3 DirectionOf(float azimuth, float height)
    {
        var (sin, cos) = MathF.SinCos(azimuth * Mathx.DegreesToRadians);
        var (up, flat) = MathF.SinCos(height * Mathx.DegreesToRadians);
        return new Vector3(sin * flat, up, cos * flat);
    }

    /// <summary>Returns the density of the Milky Way in a direction: 1 in its middle, falling to 0 on both sides.</summary>
    /// <param name="width">Sine of the angle from the middle at which the density is 0.37.</param>
    public static float BandAt(Vector3 direction, float width)
    {
        float away = Vector3.Dot(direction, pole) / width;
        return MathF.Exp(-away * away);
    }
}
