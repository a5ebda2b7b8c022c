using System.Runtime.InteropServices;
using Engine.Graphics;

namespace Recipes.Vaults;

/// <summary>Builds walls, floors and blocks of hewn stones, and assigns each face an area on a light map.</summary>
/// <remarks>The light map coordinates of the mesh are in pixels, since the height of the map is unknown until the last face is added.</remarks>
internal sealed class StoneWork(int seed)
{
    private const float Bevel = 0.04f;
    private const int MapWidth = 256;

    private readonly MeshBuilder stones = new() { Crease = 0 };
    private readonly SeededRandom dice = new(seed);
    private readonly List<LitFace> faces = [];
    private int x;
    private int y;
    private int rowHeight;

    public Color Color { get; set; }

    /// <summary>Scale from light map coordinates in pixels to texture coordinates, for the renderer. Only final when all faces are added.</summary>
    public Vector4 Placement => new(1f / MapWidth, 1f / (y + rowHeight), 0, 0);

    /// <summary>The faces as triangles for shadow rays, three vertices each.</summary>
    public List<Vector3> ShadowTriangles { get; } = [];

    // ---- Building --------------------------------------------------------------------------------------------

    /// <summary>Adds a rectangular face of hewn stones, each course offset by half a stone, and assigns it an area on the light map.</summary>
    /// <param name="corner">The lower left corner, as seen from the front.</param>
    /// <param name="along">The lower edge, from left to right as seen from the front.</param>
    /// <param name="up">The left edge, from the bottom up.</param>
    /// <param name="stoneWidth">The approximate width of a stone.</param>
    /// <param name="stoneHeight">The approximate height of a stone.</param>
    public StoneWork Face(Vector3 corner, Vector3 along, Vector3 up, float stoneWidth, float stoneHeight)
    {
        var face = Place(corner, along, up);
        stones.Uv1 = face.Locate;
        ShadowTriangles.AddRange([corner, corner + up, corner + along + up, corner, corner + along + up, corner + along]);
        int courses = Math.Max(1, (int)MathF.Round(up.Length() / stoneHeight)), count = Math.Max(1, (int)MathF.Round(along.Length() / stoneWidth));
        for (int course = 0; course < courses; course++)
        {
            var (low, high) = (course / (float)courses, (course + 1f) / courses);
            float from = 0;
            for (int i = 0; from < 1; i++)
            {
                float to = count == 1 ? 1 : (i + 1 - (course % 2 * 0.5f) + dice.Between(-0.15f, 0.15f)) / count;
                if (to > 1 - (0.3f / count)) to = 1;
                AddStone(face, from, to, low, high);
                from = to;
            }
        }

        if (courses > 1) AddBacking(face);
        return this;
    }

    /// <summary>Adds a block, with all faces except for the lower one.</summary>
    /// <param name="foot">The centre of the lower face.</param>
    public StoneWork Block(Vector3 foot, Vector3 size)
    {
        var up = new Vector3(0, size.Y, 0);
        foreach (var outward in (ReadOnlySpan<Vector3>)[Vector3.UnitX, -Vector3.UnitX, Vector3.UnitZ, -Vector3.UnitZ])
        {
            var along = Vector3.Cross(outward, Vector3.UnitY);
            Face(foot + ((outward - along) * size / 2), along * size, up, 4, 4);
        }

        return Face(foot + up - (new Vector3(size.X, 0, size.Z) / 2), new Vector3(size.X, 0, 0), new Vector3(0, 0, size.Z), 4, 4);
    }

    /// <summary>Fades the stones that were added so far to black, between two heights in metres.</summary>
    public void FadeToBlack(float from, float to) => stones.Paint((place, _, color) => color * (1 - TerrainHeight.Ease(from, to, place.Y)));

    private LitFace Place(Vector3 corner, Vector3 along, Vector3 up)
    {
        var face = new LitFace(corner, along, up, x, y);
        if (x + face.Columns > MapWidth)
        {
            (x, y, rowHeight) = (0, y + rowHeight, 0);
            face = new LitFace(corner, along, up, x, y);
        }

        x += face.Columns;
        rowHeight = Math.Max(rowHeight, face.Rows);
        faces.Add(face);
        return face;
    }

    /// <summary>Adds a plane just behind a face, which hides the single-pixel gaps where vertices of one course lie on edges of the next.</summary>
    private void AddBacking(LitFace face)
    {
        const float depth = 0.01f;
        var corner = face.Corner - (face.Facing * depth);
        stones.Color = Color * 0.75f;
        stones.Quad(corner, corner + face.Up, corner + face.Up + face.Along, corner + face.Along);
    }

    /// <summary>Adds a flat stone with a painted bevel, brighter where it would face up. The bounds are fractions of the face.</summary>
    private void AddStone(LitFace face, float left, float right, float low, float high)
    {
        Vector3 aside = Vector3.Normalize(face.Along) * Bevel, rise = Vector3.Normalize(face.Up) * Bevel;
        Vector3 At(float along, float up) => face.Corner + (face.Along * along) + (face.Up * up);
        ReadOnlySpan<Vector3> joint = [At(left, low), At(left, high), At(right, high), At(right, low)];
        ReadOnlySpan<Vector3> stone = [joint[0] + aside + rise, joint[1] + aside - rise, joint[2] - aside - rise, joint[3] - aside + rise];
        ReadOnlySpan<Vector3> slants = [-aside, rise, aside, -rise];

        var color = dice.Shade(Color, 0.11f);
        stones.Color = color;
        stones.Quad(stone[0], stone[1], stone[2], stone[3]);
        for (int i = 0; i < 4; i++)
        {
            stones.Color = color * (0.75f + (0.4f * slants[i].Y / Bevel));
            stones.Quad(joint[i], joint[(i + 1) % 4], stone[(i + 1) % 4], stone[i]);
        }
    }

    // ---- Results ---------------------------------------------------------------------------------------------

    public Mesh ToMesh(string name) => stones.ToMesh(name);

    /// <summary>Bakes the light map of all faces.</summary>
    /// <param name="findLight">Returns the light of all pixels as RGB, by their positions and normals.</param>
    public Texture2D Bake(string name, Func<Vector3[], Vector3[], Vector3[]> findLight)
    {
        int height = y + rowHeight;
        var pixels = new (int Index, Vector3 Place, Vector3 Facing)[faces.Sum(static face => face.Columns * face.Rows)];
        int count = 0;
        foreach (var face in faces)
            for (int row = 0; row < face.Rows; row++)
                for (int column = 0; column < face.Columns; column++)
                    pixels[count++] = (((face.Y + row) * MapWidth) + face.X + column, face.PointOf(column, row), face.Facing);

        var light = findLight([.. pixels.Select(static pixel => pixel.Place)], [.. pixels.Select(static pixel => pixel.Facing)]);
        var values = new Half[MapWidth * height * 4];
        for (int i = 0; i < count; i++)
            for (int channel = 0; channel < 3; channel++) values[(pixels[i].Index * 4) + channel] = (Half)light[i][channel];

        var map = new Texture2D(MapWidth, height, TextureFormat.Rgba16F, isData: true) { Name = name, Wrap = TextureWrap.Clamp };
        map.SetData(MemoryMarshal.AsBytes(values));
        return map;
    }
}
