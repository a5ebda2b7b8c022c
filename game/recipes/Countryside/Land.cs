using Engine.Graphics;
using Engine.Rendering;

namespace Recipes.Countryside;

/// <summary>The terrain of a plan: square meshes that are culled separately, colliders, and invisible walls at the foot of the cliffs.</summary>
public sealed class Land : Recipe<GameObject>
{
    /// <summary>The path of the landscape's .land file, a <see cref="LandPlan"/>.</summary>
    public string Plan = "";

    public Material? Surface;

    /// <summary>Side of the square meshes into which the terrain is divided, in metres.</summary>
    public float Square = 18;

    /// <summary>How much each triangle has its own colour and normal: 0 for smooth hills, 1 for visible facets. Cliffs always have facets.</summary>
    public float Facets = 0.35f;

    /// <summary>Whether the terrain casts shadows. Slopes that face away from the sun are dark in any case.</summary>
    public bool ThrowsShadows;

    protected override GameObject Build(RecipeContext context)
    {
        var ground = Ground.Of(context, Plan);
        var land = context.CreateObject(nameof(Land));
        land.Layer = context.FindLayer("Ground");
        new Barriers(ground).AddTo(context, land);
        var slopes = AverageNormals(ground);
        var squares = ground.Triangles.GroupBy(triangle => SquareOf(ground.Corners[triangle.A])).OrderBy(static square => square.Key);
        foreach (var square in squares)
        {
            var part = context.CreateObject($"Ground {square.Key.X} {square.Key.Y}", land);
            part.Layer = land.Layer;
            context.AddMesh(part, BuildSquare(ground, slopes, [.. square]), Surface, ThrowsShadows ? ShadowCasting.On : ShadowCasting.Off).HidesOthers = true;
        }

        return land;
    }

    private (int X, int Y) SquareOf(Vector3 place) => ((int)MathF.Floor(place.X / Square), (int)MathF.Floor(place.Z / Square));

    /// <summary>Returns for each vertex of the terrain the mean normal of its triangles.</summary>
    private static Vector3[] AverageNormals(Ground ground)
    {
        var slopes = new Vector3[ground.Corners.Length];
        foreach (var triangle in ground.Triangles)
        {
            var facing = ground.FacingOf(triangle);
            foreach (int corner in (ReadOnlySpan<int>)[triangle.A, triangle.B, triangle.C]) slopes[corner] += facing;
        }

        return Array.ConvertAll(slopes, Mathx.NormalizeOrZero);
    }

    private Mesh BuildSquare(Ground ground, Vector3[] slopes, (int A, int B, int C)[] triangles)
    {
        int corners = triangles.Length * 3;
        var (places, normals, grass, earth) = (new Vector3[corners], new Vector3[corners], new Color32[corners], new Vector4[corners]);
        var dice = new SeededRandom(triangles.Length);
        for (int i = 0; i < triangles.Length; i++)
        {
            var (a, b, c) = triangles[i];
            var facing = ground.FacingOf(triangles[i]);
            var middle = (ground.Corners[a] + ground.Corners[b] + ground.Corners[c]) / 3;
            var shade = dice.Shade(Color.White, 0.03f);
            var (green, rock) = (shade * ground.Paint.ColorOf(GroundKind.Meadow, middle, facing), shade * ground.Paint.ColorOf(GroundKind.Rock, middle, facing));
            float cliff = Mathx.InverseLerp(0.62f, 0.42f, facing.Y), facets = Mathx.Lerp(Facets, 1, cliff);
            for (int k = 0; k < 3; k++)
            {
                int number = k switch { 0 => a, 1 => b, _ => c };
                var corner = ground.Corners[number];
                var normal = Vector3.Normalize(Vector3.Lerp(slopes[number], facing, facets));
                // Except for cliffs, adjacent faces share their slope, so that the border of bare rock is a ragged line.
                var slope = Vector3.Normalize(Vector3.Lerp(slopes[number], facing, cliff));
                var open = ground.Paint.BareGroundColorAt(corner, slope, out float distance);
                if (GroundPaint.IsRock(slope)) open = Color.Lerp(open, rock, facets);
                places[(i * 3) + k] = corner;
                normals[(i * 3) + k] = normal;
                grass[(i * 3) + k] = (Color32)Color.Lerp(ground.Paint.ColorOf(GroundKind.Meadow, corner, slope), green, facets).WithAlpha(1);
                earth[(i * 3) + k] = open.ToLinear().WithAlpha(Math.Clamp(distance, -3, 3));
            }
        }

        // The tangents contain the colour of the earth, which the ground shader reads from there.
        var mesh = new Mesh { Name = "Ground", Vertices = places, Normals = normals, Colors = grass, Tangents = earth };
        mesh.SetTriangles([.. Enumerable.Range(0, places.Length)]);
        return mesh;
    }
}
