/*
 * Checks MeshBuilder's shapes, shading and painting, and the Simplifier, by measuring finished
 * meshes instead of comparing vertex lists. Each test chains builder calls and mostly ends in
 * ToMesh, whose indices are read in threes as triangles. Simplify returns new indices into the
 * same mesh, so positions and colours are still looked up in the mesh it was given.
 */
using Crafts.Shapes;
using Engine.Graphics;

namespace Packer.Tests;

public sealed class MeshBuilderTests
{
    /// <summary>
    /// Volumes are those of the faceted bodies, not the ideal ones. The bay is an L of area 4 - 1 =
    /// 3, extruded by 2. The cone's base is a ten-sided polygon of area 2.94, times 2 / 3 for the
    /// height, which gives 1.96. The sphere stays below the ideal 4.19.
    /// </summary>
    public static TheoryData<string, float> Bodies => new()
    {
        { "box", 6 },
        { "sphere", 4.05f },
        { "bay", 6 },
        { "cone", 1.96f },
        { "tube", 6.11f },
    };

    [Theory]
    [MemberData(nameof(Bodies))]
    public void Primitives_are_closed_meshes_that_face_outwards(string body, float volume)
    {
        var mesh = Build(body).ToMesh();
        float found = 0;
        for (int i = 0; i < mesh.Indices.Length; i += 3)
        {
            var (a, b, c) = (mesh.Vertices[mesh.Indices[i]], mesh.Vertices[mesh.Indices[i + 1]], mesh.Vertices[mesh.Indices[i + 2]]);
            // Adds the signed volume of the tetrahedron between the origin and the face. Faces
            // that look outwards make the sum positive, and for a closed mesh it doesn't depend on
            // where the origin lies.
            found += Vector3.Dot(a, Vector3.Cross(b, c)) / 6;
        }

        Assert.Equal(volume, found, 0.02f);
    }

    [Fact]
    public void Simplified_mesh_keeps_its_surface_area_and_the_border_between_colours()
    {
        // Two bodies in different colours, which meet at the height of 1.
        var rings = Enumerable.Range(0, 11).Select(static i => i / 10f).ToArray();
        var mesh = new MeshBuilder { Color = Color.Red }.Revolve([.. rings.Select(static up => new Vector2(0.5f + (0.1f * up), up))], sides: 16)
            .Add(new MeshBuilder { Color = Color.Green }.Revolve([.. rings.Select(static up => new Vector2(0.6f - (0.2f * up * up), 1 + up))], sides: 16)).ToMesh();

        // With an infinite error limit, only the target of a fifth of the triangles stops the
        // simplification.
        int[] corners = Simplifier.Simplify(mesh, mesh.Indices.Length / 3 / 5, float.PositiveInfinity);
        Assert.InRange(corners.Length, 3, mesh.Indices.Length / 5);
        var (area, parts) = (0f, new Dictionary<Color32, Bounds>());
        foreach (int[] face in corners.Chunk(3))
        {
            var (a, b, c) = (mesh.Vertices[face[0]], mesh.Vertices[face[1]], mesh.Vertices[face[2]]);
            area += Vector3.Cross(b - a, c - a).Length() / 2;
            var color = mesh.Colors[face[0]];
            Assert.True(color == mesh.Colors[face[1]] && color == mesh.Colors[face[2]], "No colour runs into the other.");
            parts[color] = parts.GetValueOrDefault(color, Bounds.Empty).Include(Bounds.Of([a, b, c]));
        }

        // The two bodies have about 6.9 together, roughly 3.5 for the lower and 3.4 for the upper,
        // so about a tenth may be lost.
        Assert.InRange(area, 6.2f, 7.2f);
        Assert.Equal(1, parts[(Color32)Color.Red].Max.Y, 2);
        Assert.Equal(1, parts[(Color32)Color.Green].Min.Y, 2);
    }

    [Fact]
    public void The_colour_of_a_hem_does_not_spread_when_the_mesh_is_simplified()
    {
        var rings = Enumerable.Range(0, 11).Select(static i => new Vector2(0.3f - (0.01f * i), i / 10f)).ToArray();
        var mesh = new MeshBuilder { Color = Color.Blue, Crease = 180 }.Revolve(rings, sides: 16)
            .PaintFaces(static (place, _, color) => place.Y < 0.1f ? Color.Red : color).ToMesh();
        // Weights each face's area by the mean red of its corners, so a face with one red and two
        // blue corners counts for a third. This shows red that bleeds into large faces.
        float Red(ReadOnlySpan<int> corners)
        {
            float area = 0;
            foreach (int[] face in corners.ToArray().Chunk(3))
            {
                var (a, b, c) = (mesh.Vertices[face[0]], mesh.Vertices[face[1]], mesh.Vertices[face[2]]);
                area += Vector3.Cross(b - a, c - a).Length() / 2 * face.Average(corner => ((Color)mesh.Colors[corner]).R);
            }

            return area;
        }

        int[] simple = Simplifier.Simplify(mesh, mesh.Indices.Length / 3 / 14, float.PositiveInfinity);
        Assert.InRange(simple.Length, 3, mesh.Indices.Length / 14);
        Assert.InRange(Red(simple) / Red(mesh.Indices), 0.3f, 1.1f);
    }

    [Fact]
    public void Box_has_hard_edges_by_default_and_unit_normals_when_smoothed()
    {
        // Six faces with four corners each: a hard edge needs a separate vertex for each face's
        // normal.
        Assert.Equal(24, new MeshBuilder().Box(default, Vector3.One).ToMesh().VertexCount);
        var round = new MeshBuilder { Crease = 180 }.Box(default, Vector3.One).ToMesh();
        Assert.All(round.Normals.ToArray(), normal => Assert.Equal(1, normal.Length(), 3));
    }

    [Fact]
    public void Ambient_occlusion_darkens_inner_corners()
    {
        var floor = new MeshBuilder().Box(new Vector3(0, 0.5f, 0), new Vector3(4, 1, 4)).Box(new Vector3(0, 2, 0), new Vector3(1, 2, 1)).Occlude();
        var mesh = floor.ToMesh();
        Color32 At(Vector3 place, Vector3 normal)
        {
            for (int i = 0; i < mesh.VertexCount; i++)
                if (mesh.Vertices[i] == place && Vector3.Dot(mesh.Normals[i], normal) > 0.9f) return mesh.Colors[i];
            throw new KeyNotFoundException($"{place}");
        }

        // Both points are corners of the pillar, which stands on the floor's top at 1 and ends at
        // 3. Faces share these positions, so the normal selects the right vertex.
        byte open = At(new Vector3(0.5f, 3, 0.5f), Vector3.UnitY).R, foot = At(new Vector3(0.5f, 1, 0.5f), Vector3.UnitX).R;
        Assert.True(open > 240 && foot < 220, $"top {open}, foot {foot}");
    }

    [Fact]
    public void Painting_keeps_the_emission_of_vertices()
    {
        var wood = new Color(0.5f, 0.4f, 0.3f);
        var mesh = new MeshBuilder { Color = wood * 0.7f }.Box(default, Vector3.One)
            .PaintFaces(static (_, facing, color) => facing.Y > 0 ? color * 0.8f : color).Paint(static (_, _, color) => color * 1.2f)
            .Add(new MeshBuilder { Color = wood * 0.7f, Glow = 0.4f }.Beam(default, Vector3.UnitY, 0.1f, 0.1f)).Occlude().ToMesh();
        // Alpha carries the emission: a glow of 0.4 gives (1 - 0.4) * 255 = 153, and no glow gives
        // 255. A colour factor that also scaled alpha would add a third value.
        Assert.Equal([(byte)153, (byte)255], mesh.Colors.ToArray().Select(static color => color.A).Distinct().Order());
    }

    [Fact]
    public void Only_faces_that_are_invisible_from_outside_are_removed()
    {
        // A box entirely inside of another one, and then one that sticks out a little.
        var body = new MeshBuilder().Box(default, new Vector3(2)).Box(default, Vector3.One);
        Assert.Equal(12, body.RemoveHidden().TriangleCount);
        // The second box spans x 0.1 to 1.1 and sticks out by 0.1. It loses only the two triangles
        // of its face at 0.1, since its partly visible sides stay whole.
        Assert.Equal(12 + 10, new MeshBuilder().Box(default, new Vector3(2)).Box(new Vector3(0.6f, 0, 0), Vector3.One).RemoveHidden().TriangleCount);
    }

    /// <summary>
    /// Any name without its own case gets the tube, so a new body needs a case here as well as a
    /// row in Bodies.
    /// </summary>
    private static MeshBuilder Build(string body) => body switch
    {
        "box" => new MeshBuilder().Box(new Vector3(5, 1, 2), new Vector3(1, 2, 3)),
        "sphere" => new MeshBuilder().Sphere(default, 1, 2),
        "bay" => new MeshBuilder().Extrude([new(0, 0), new(0, 2), new(2, 2), new(2, 1), new(1, 1), new(1, 0)], default, 2),
        "cone" => new MeshBuilder().Revolve([new(0, 0), new(1, 0), new(0, 2)], default, 10),
        _ => new MeshBuilder().Sweep([default, new(0, 1, 0), new(0, 2, 0)], [1, 1, 1], 16),
    };
}
