using Engine.Graphics;

namespace Crafts.Shapes;

/// <summary>Builds meshes from primitives: add some, deform and paint them, combine them, and create the mesh.</summary>
/// <remarks>
/// Modifiers change everything that is in the builder. Parts that need a different treatment are built in
/// a builder of their own and then added. One unit is a metre, y is up.
/// </remarks>
public sealed class MeshBuilder
{
    private readonly List<Corner> corners = [];

    /// <summary>A vertex of a triangle. Three successive ones form a triangle, clockwise as seen from outside.</summary>
    private record struct Corner(Vector3 Place, Color Color, float Crease, BoneWeight Bones, Vector2 Uv1);

    private readonly record struct Vertex(Vector3 Place, Vector3 Normal, Color32 Color, Vector2 Uv, Vector2 Uv1, BoneWeight Bones);

    /// <summary>The vertex colour of what is added next. Its alpha is ignored, so <c>Wood * 0.8f</c> is just a darker colour.</summary>
    public Color Color { get; set; } = Color.White;

    /// <summary>The emission of what is added next, from 0 to 1. Sets <see cref="Alpha"/>.</summary>
    public float Glow { get => 1 - Alpha; set => Alpha = 1 - value; }

    /// <summary>
    /// The vertex alpha of what is added next. Its meaning depends on the shader: 1 minus the
    /// emission, the stiffness of plants in the wind, the density of clouds.
    /// </summary>
    public float Alpha { get; set; } = 1;

    /// <summary>The angle up to which edges of what is added next are shaded smoothly, in degrees. 0 makes every face flat, 180 none.</summary>
    public float Crease { get; set; } = 35;

    /// <summary>The index of the bone that moves what is added next; -1 for none. <see cref="Bind"/> assigns several bones to a vertex.</summary>
    public int Bone { get; set; } = -1;

    /// <summary>
    /// The second texture coordinates (UV channel 1) for each position of what is added next: on a light map, on the texture of a character's face,
    /// or as a mask. Null for (0, 0), which beams always get.
    /// </summary>
    public Func<Vector3, Vector2>? Uv1 { get; set; }

    public int TriangleCount => corners.Count / 3;

    // ---- Primitives ------------------------------------------------------------------------------------------

    /// <summary>Adds a triangle, clockwise as seen from outside.</summary>
    public MeshBuilder Triangle(Vector3 a, Vector3 b, Vector3 c)
    {
        var bones = Bone < 0 ? default : new BoneWeight(Vector4.UnitX, (ushort)Bone);
        foreach (var place in (ReadOnlySpan<Vector3>)[a, b, c]) corners.Add(new Corner(place, Color.WithAlpha(Alpha), Crease, bones, Uv1?.Invoke(place) ?? default));
        return this;
    }

    /// <summary>Adds a quad, clockwise as seen from outside.</summary>
    public MeshBuilder Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d) => Triangle(a, b, c).Triangle(a, c, d);

    public MeshBuilder Box(Vector3 center, Vector3 size)
    {
        var (x, y, z) = (size.X / 2, size.Y / 2, size.Z / 2);
        return Extrude([new(-x, -z), new(x, -z), new(x, z), new(-x, z)], center - new Vector3(0, y, 0), size.Y);
    }

    /// <summary>Adds a straight beam between two points, with its width horizontal.</summary>
    public MeshBuilder Beam(Vector3 from, Vector3 to, float width, float height)
    {
        var along = to - from;
        var up = MathF.Abs(along.Y) > along.Length() * 0.999f ? Vector3.UnitZ : Vector3.UnitY;
        var beam = new MeshBuilder { Color = Color, Alpha = Alpha, Crease = Crease, Bone = Bone }.Box(default, new Vector3(width, height, along.Length()));
        return Add(beam, Matrix4x4.CreateFromQuaternion(Mathx.LookRotation(along, up)) * Matrix4x4.CreateTranslation((from + to) / 2));
    }

    /// <summary>Adds a sphere of nearly equal triangles (a subdivided icosahedron).</summary>
    /// <param name="detail">The number of subdivisions. 0 for 20 triangles; each further one makes four times as many.</param>
    public MeshBuilder Sphere(Vector3 center, float radius, int detail = 2)
    {
        float golden = (1 + MathF.Sqrt(5)) / 2;
        Vector3[] points =
        [
            new(-1, golden, 0), new(1, golden, 0), new(-1, -golden, 0), new(1, -golden, 0), new(0, -1, golden), new(0, 1, golden),
            new(0, -1, -golden), new(0, 1, -golden), new(golden, 0, -1), new(golden, 0, 1), new(-golden, 0, -1), new(-golden, 0, 1),
        ];
        ReadOnlySpan<byte> faces =
        [
            0, 5, 11, 0, 1, 5, 0, 7, 1, 0, 10, 7, 0, 11, 10, 1, 9, 5, 5, 4, 11, 11, 2, 10, 10, 6, 7, 7, 8, 1,
            3, 4, 9, 3, 2, 4, 3, 6, 2, 3, 8, 6, 3, 9, 8, 4, 5, 9, 2, 11, 4, 6, 10, 2, 8, 7, 6, 9, 1, 8,
        ];
        for (int i = 0; i < faces.Length; i += 3) AddPatch(points[faces[i]], points[faces[i + 1]], points[faces[i + 2]], detail, center, radius);
        return this;
    }

    /// <summary>Extrudes an outline on the ground (x and z) upwards to a closed solid. It may be concave, and have either winding order.</summary>
    public MeshBuilder Extrude(ReadOnlySpan<Vector2> outline, Vector3 position, float height)
    {
        // The ends and sides below expect a counter-clockwise outline.
        if (Outline.SignedArea(outline) < 0)
        {
            var reversed = outline.ToArray();
            Array.Reverse(reversed);
            outline = reversed;
        }

        var up = new Vector3(0, height, 0);
        var bottom = new Vector3[outline.Length];
        for (int i = 0; i < bottom.Length; i++) bottom[i] = position + new Vector3(outline[i].X, 0, outline[i].Y);
        for (int i = 0; i < bottom.Length; i++)
        {
            var (a, b) = (bottom[i], bottom[(i + 1) % bottom.Length]);
            Quad(a, a + up, b + up, b);
        }

        foreach (var (a, b, c) in Outline.Triangulate(outline)) Triangle(bottom[a], bottom[b], bottom[c]).Triangle(bottom[c] + up, bottom[b] + up, bottom[a] + up);
        return this;
    }

    /// <summary>Adds the surface that results from rotating a profile about the y axis.</summary>
    /// <param name="profile">Points of (distance from the axis, height), from the bottom up. An end that is not on the axis stays open.</param>
    public MeshBuilder Revolve(ReadOnlySpan<Vector2> profile, Vector3 position = default, int sides = 12)
    {
        for (int i = 0; i + 1 < profile.Length; i++)
        {
            for (int side = 0; side < sides; side++)
            {
                var (from, to) = (Around(side, sides), Around(side + 1, sides));
                AddBand(At(profile[i], from), At(profile[i + 1], from), At(profile[i + 1], to), At(profile[i], to));
            }
        }

        return this;

        Vector3 At(Vector2 point, Vector3 direction) => position + (direction * point.X) + new Vector3(0, point.Y, 0);
    }

    /// <summary>Adds a tube along a path, with a radius for each of its points. A radius of 0 makes a tip; other ends get a flat cap.</summary>
    public MeshBuilder Sweep(ReadOnlySpan<Vector3> path, ReadOnlySpan<float> radii, int sides = 8)
    {
        var rings = new Vector3[path.Length][];
        var turn = Mathx.FromToRotation(Vector3.UnitY, path[1] - path[0]);
        for (int i = 0; i < path.Length; i++)
        {
            // Each ring is rotated only as far as the path bends, so that the tube doesn't twist.
            var along = path[Math.Min(i + 1, path.Length - 1)] - path[Math.Max(i - 1, 0)];
            turn = Mathx.FromToRotation(Vector3.Transform(Vector3.UnitY, turn), along) * turn;
            rings[i] = new Vector3[sides];
            for (int side = 0; side < sides; side++) rings[i][side] = path[i] + Vector3.Transform(Around(side, sides) * radii[i], turn);
        }

        for (int i = 0; i + 1 < path.Length; i++)
            for (int side = 0; side < sides; side++)
                AddBand(rings[i][side], rings[i + 1][side], rings[i + 1][(side + 1) % sides], rings[i][(side + 1) % sides]);

        for (int side = 0; side < sides; side++)
        {
            if (radii[0] > 0) Triangle(path[0], rings[0][side], rings[0][(side + 1) % sides]);
            if (radii[^1] > 0) Triangle(path[^1], rings[^1][(side + 1) % sides], rings[^1][side]);
        }

        return this;
    }

    /// <summary>Adds the content of another builder, scaled, rotated about the y axis (in degrees) and moved.</summary>
    public MeshBuilder Add(MeshBuilder other, Vector3 position = default, float yaw = 0, float scale = 1) =>
        Add(other, Matrix4x4.CreateScale(scale) * Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, yaw, 0)) * Matrix4x4.CreateTranslation(position));

    public MeshBuilder Add(MeshBuilder other, Matrix4x4 placement)
    {
        foreach (var corner in other.corners) corners.Add(corner with { Place = Vector3.Transform(corner.Place, placement) });
        return this;
    }

    // ---- Modifiers -------------------------------------------------------------------------------------------

    /// <summary>Deforms the mesh: the function returns the new position of each vertex.</summary>
    public MeshBuilder Deform(Func<Vector3, Vector3> change)
    {
        for (int i = 0; i < corners.Count; i++) corners[i] = corners[i] with { Place = change(corners[i].Place) };
        return this;
    }

    /// <summary>Sets the bone weights of each vertex by its position, so that joints bend smoothly.</summary>
    public MeshBuilder Bind(Func<Vector3, BoneWeight> bones)
    {
        for (int i = 0; i < corners.Count; i++) corners[i] = corners[i] with { Bones = bones(corners[i].Place) };
        return this;
    }

    /// <summary>Moves each vertex along its smoothed normal, by the distance that the function returns for its position.</summary>
    public MeshBuilder Displace(Func<Vector3, float> distance)
    {
        var normals = Creases.FindNormals(Places(), static _ => 180);
        for (int i = 0; i < corners.Count; i++)
            corners[i] = corners[i] with { Place = corners[i].Place + (normals[i] * distance(corners[i].Place)) };
        return this;
    }

    /// <summary>Sets the vertex colours: the function gets the position, normal and current colour. The alpha stays.</summary>
    public MeshBuilder Paint(Func<Vector3, Vector3, Color, Color> color)
    {
        var normals = FindNormals();
        for (int i = 0; i < corners.Count; i++) Paint(i, color(corners[i].Place, normals[i], corners[i].Color));
        return this;
    }

    /// <summary>Sets the alpha of each vertex by its position.</summary>
    public MeshBuilder SetAlpha(Func<Vector3, float> alpha)
    {
        for (int i = 0; i < corners.Count; i++) corners[i] = corners[i] with { Color = corners[i].Color.WithAlpha(alpha(corners[i].Place)) };
        return this;
    }

    /// <summary>Sets one colour for each triangle: the function gets its centre, normal and current colour. The alpha stays.</summary>
    public MeshBuilder PaintFaces(Func<Vector3, Vector3, Color, Color> color)
    {
        for (int i = 0; i < corners.Count; i += 3)
        {
            var (a, b, c) = (corners[i].Place, corners[i + 1].Place, corners[i + 2].Place);
            var painted = color((a + b + c) / 3, Mathx.NormalizeOrZero(Vector3.Cross(b - a, c - a)), corners[i].Color);
            for (int k = 0; k < 3; k++) Paint(i + k, painted);
        }

        return this;
    }

    /// <summary>Removes the triangles for whose centre the function returns true, such as those hidden inside of other parts.</summary>
    public MeshBuilder RemoveFaces(Func<Vector3, bool> isHidden)
    {
        int kept = 0;
        for (int i = 0; i < corners.Count; i += 3)
        {
            if (isHidden((corners[i].Place + corners[i + 1].Place + corners[i + 2].Place) / 3)) continue;
            for (int k = 0; k < 3; k++) corners[kept++] = corners[i + k];
        }

        corners.RemoveRange(kept, corners.Count - kept);
        return this;
    }

    /// <summary>Removes hidden triangles, which no sample ray from outside reaches: the backs of beams in walls, what is below roof tiles.</summary>
    public MeshBuilder RemoveHidden()
    {
        bool[] seen = VisibleFaceFinder.Find(Places());
        int kept = 0;
        for (int i = 0; i < corners.Count; i++)
            if (seen[i / 3]) corners[kept++] = corners[i];
        corners.RemoveRange(kept, corners.Count - kept);
        return this;
    }

    /// <summary>Bakes ambient occlusion into the vertex colours. Also sorts the triangles, the outermost first.</summary>
    /// <param name="reach">Maximum distance of surfaces that occlude, in metres.</param>
    /// <param name="rays">The number of rays from each vertex in all directions; those into the surface are skipped.</param>
    /// <param name="strength">0 for no effect, 1 for black where no light arrives.</param>
    /// <param name="onGround">Whether there is ground at height 0, which occludes too.</param>
    public MeshBuilder Occlude(float reach = 2, float strength = 0.8f, int rays = 48, bool onGround = true)
    {
        var places = Places();
        float[] light = AmbientOcclusionBaker.Bake(new TriangleTree(places), places, FindNormals(), reach, rays, onGround);
        for (int i = 0; i < corners.Count; i++)
        {
            Paint(i, (corners[i].Color.ToLinear() * (1 - (strength * (1 - light[i])))).ToEncoded());
        }

        return SortOutermostFirst();
    }

    /// <summary>Sorts the faces, the outermost first: most of the hidden faces are then drawn after those in front, and fail the depth test.</summary>
    private MeshBuilder SortOutermostFirst()
    {
        var center = Bounds.Of(Places()).Center;
        var sorted = corners.Chunk(3).OrderByDescending(face => DistanceFromCenter(face, center)).SelectMany(static face => face).ToList();
        corners.Clear();
        corners.AddRange(sorted);
        return this;
    }

    /// <summary>Returns a face's sort key: the rounded distance of its plane from the centre, equal for both triangles of a quad.</summary>
    private static float DistanceFromCenter(Corner[] face, Vector3 center)
    {
        var normal = Mathx.NormalizeOrZero(Vector3.Cross(face[1].Place - face[0].Place, face[2].Place - face[0].Place));
        return MathF.Round(100 * Vector3.Dot(face[0].Place - center, normal));
    }

    // ---- The result ------------------------------------------------------------------------------------------

    /// <summary>Creates the mesh. Its texture coordinates are metres, projected along the axis that is closest to the normal of each face.</summary>
    public Mesh ToMesh(string name = "")
    {
        var normals = FindNormals();
        var numbers = new Dictionary<Vertex, int>();
        int[] indices = new int[corners.Count];
        for (int i = 0; i < corners.Count; i++)
        {
            var vertex = new Vertex(corners[i].Place, normals[i], (Color32)corners[i].Color, LayTexture(i), corners[i].Uv1, corners[i].Bones);
            if (!numbers.TryGetValue(vertex, out indices[i])) numbers.Add(vertex, indices[i] = numbers.Count);
        }

        var vertices = numbers.Keys.ToArray();
        var mesh = new Mesh
        {
            Name = name,
            Vertices = Array.ConvertAll(vertices, static vertex => vertex.Place),
            Normals = Array.ConvertAll(vertices, static vertex => vertex.Normal),
            Colors = Array.ConvertAll(vertices, static vertex => vertex.Color),
            Uvs = Array.ConvertAll(vertices, static vertex => vertex.Uv),
        };
        if (corners.Exists(static corner => corner.Uv1 != default)) mesh.SetUvs(1, Array.ConvertAll(vertices, static vertex => vertex.Uv1));
        if (corners.Exists(static corner => corner.Bones != default)) mesh.BoneWeights = Array.ConvertAll(vertices, static vertex => vertex.Bones);
        mesh.SetTriangles(indices);
        return mesh;
    }

    // ---- Helpers ---------------------------------------------------------------------------------------------

    private void Paint(int corner, Color color) => corners[corner] = corners[corner] with { Color = color.WithAlpha(corners[corner].Color.A) };

    private static Vector3 Around(int side, int sides)
    {
        var (sin, cos) = MathF.SinCos(side % sides * MathF.Tau / sides);
        return new Vector3(cos, 0, sin);
    }

    /// <summary>Adds a quad, or a triangle if its side a–d or b–c has no length.</summary>
    private void AddBand(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
    {
        if (a != d) Triangle(a, b, d);
        if (b != c) Triangle(d, b, c);
    }

    private void AddPatch(Vector3 a, Vector3 b, Vector3 c, int detail, Vector3 center, float radius)
    {
        if (detail <= 0)
        {
            Triangle(center + (Vector3.Normalize(a) * radius), center + (Vector3.Normalize(c) * radius), center + (Vector3.Normalize(b) * radius));
            return;
        }

        var (ab, bc, ca) = (Vector3.Normalize(a + b), Vector3.Normalize(b + c), Vector3.Normalize(c + a));
        (a, b, c) = (Vector3.Normalize(a), Vector3.Normalize(b), Vector3.Normalize(c));
        AddPatch(a, ab, ca, detail - 1, center, radius);
        AddPatch(ab, b, bc, detail - 1, center, radius);
        AddPatch(ca, bc, c, detail - 1, center, radius);
        AddPatch(ab, bc, ca, detail - 1, center, radius);
    }

    private Vector3[] Places() => [.. corners.Select(static corner => corner.Place)];

    private Vector3[] FindNormals() => Creases.FindNormals(Places(), corner => corners[corner].Crease);

    private Vector2 LayTexture(int corner)
    {
        int first = corner - (corner % 3);
        var facing = Vector3.Abs(Vector3.Cross(corners[first + 1].Place - corners[first].Place, corners[first + 2].Place - corners[first].Place));
        var place = corners[corner].Place;
        if (facing.Y >= facing.X && facing.Y >= facing.Z) return new Vector2(place.X, place.Z);
        return facing.X >= facing.Z ? new Vector2(place.Z, place.Y) : new Vector2(place.X, place.Y);
    }
}
