namespace Recipes.People;

/// <summary>Builds a head from few triangles, whose edges follow the planes of a real face.</summary>
internal sealed class Head
{
    /// <summary>The number of vertex columns on the right half of the head (Columns), and how many of them are on the face (Front).</summary>
    private const int Columns = 8, Front = 5;

    /// <summary>The radius of an eyeball in metres.</summary>
    public const float EyeRadius = 0.024f;

    /// <summary>
    /// The vertices on the right half of the face, in millimetres from a point 1.5 m above the ground. Rows run from the top down. The
    /// columns are: middle, beside the nose, below the pupil, corner of the eye, temple.
    /// </summary>
    private static readonly (float X, float Y, float Z)[][] rows =
    [
        [(0, 251, -8), (0, 251, -8), (0, 251, -8), (0, 251, -8), (0, 251, -8)], // crown
        [(0, 239, 52), (20, 238, 50), (40, 235, 40), (53, 231, 25), (60, 229, 4)],
        [(0, 208, 88), (25, 207, 86), (50, 204, 75), (71, 200, 52), (83, 196, 18)],
        [(0, 168, 102), (25, 168, 100), (53, 167, 91), (77, 163, 63), (94, 158, 25)],
        [(0, 138, 103), (18, 141, 105), (46, 147, 102), (76, 138, 76), (97, 130, 31)], // brows
        [(0, 122, 99), (17, 121, 92), (43, 133, 95), (73, 125, 79), (97, 113, 35)],
        [(0, 106, 104), (18, 104, 87), (43, 106, 82), (73, 106, 79), (97, 100, 37)], // eyes
        [(0, 88, 115), (18, 84, 95), (44, 82, 95), (73, 86, 80), (95, 83, 38)],
        [(0, 74, 128), (17, 67, 106), (47, 65, 100), (74, 65, 74), (91, 58, 35)], // tip of the nose
        [(0, 57, 109), (16, 55, 103), (43, 50, 96), (68, 44, 69), (83, 35, 31)],
        [(0, 36, 107), (16, 37, 104), (35, 37, 93), (59, 27, 66), (73, 16, 26)], // mouth
        [(0, 18, 99), (17, 18, 96), (34, 16, 85), (50, 6, 62), (60, -2, 22)],
        [(0, -3, 102), (16, -2, 98), (29, -2, 84), (39, -6, 58), (46, -12, 20)], // chin
        [(0, -17, 88), (13, -16, 84), (22, -14, 70), (29, -14, 46), (33, -15, 12)],
        [(0, -12, 52), (9, -12, 50), (18, -10, 42), (26, -8, 28), (30, -6, 8)],
    ];

    /// <summary>The centre line of the back of the head: y and z for each row of vertices, in the units of <see cref="rows"/>.</summary>
    private static readonly (float Y, float Z)[] back =
        [(251, -8), (230, -68), (198, -108), (162, -122), (132, -124), (117, -122), (104, -118), (90, -113), (70, -102), (52, -90), (32, -76), (16, -62), (2, -54), (-4, -48), (-4, -44)];

    private static readonly Vector3 mirror = new(-1, 1, 1);

    private readonly PersonLook look;
    private readonly Vector3[,] places = new Vector3[rows.Length, Columns];

    /// <summary>The triangles of the head's right half, without those that hair hides.</summary>
    private readonly List<(Vector3 A, Vector3 B, Vector3 C)> faces = [];

    /// <summary>Builds the right half of a head, without the triangles that hair hides.</summary>
    /// <param name="covered">For each column of vertices, the row down to which hair covers the skin. Empty if it covers none.</param>
    public Head(PersonLook look, ReadOnlySpan<float> covered)
    {
        this.look = look;
        for (int row = 0; row < rows.Length; row++)
            for (int column = 0; column < Columns; column++) places[row, column] = Mould(PlaceOf(row, column));

        for (int column = 0; column + 1 < Columns; column++)
        {
            for (int row = 0; row + 1 < rows.Length; row++)
            {
                if (covered.Length > 0 && row + 1.5f < MathF.Min(covered[column], covered[column + 1])) continue;
                var (a, b, c, d) = (places[row, column], places[row + 1, column], places[row + 1, column + 1], places[row, column + 1]);
                // Each quad is divided along its shorter diagonal.
                bool turns = Vector3.DistanceSquared(PlaceOf(row, column), PlaceOf(row + 1, column + 1)) > Vector3.DistanceSquared(PlaceOf(row + 1, column), PlaceOf(row, column + 1));
                if (row == 0) faces.Add((a, b, c));
                else if (turns) faces.AddRange([(a, b, d), (b, c, d)]);
                else faces.AddRange([(a, b, c), (a, c, d)]);
            }
        }
    }

    /// <summary>The centre of the right eye in the model's rest pose.</summary>
    public static Vector3 Eye { get; } = new(0.0428f, 1.6055f, 0.068f);

    public static Vector3 Outwards(Vector3 place) => Vector3.Normalize(place - new Vector3(0, 1.615f, -0.01f));

    // ---- Positions -------------------------------------------------------------------------------------------

    /// <summary>Returns a position on the head by column and row in its grid of vertices. Negative columns are on the left.</summary>
    /// <param name="lift">The distance from the skin, in metres.</param>
    public Vector3 At(float column, float row, float lift = 0)
    {
        float round = Math.Clamp(MathF.Abs(column), 0, Columns - 1.001f), down = Math.Clamp(row, 0, rows.Length - 1.001f);
        int before = (int)round, above = (int)down;
        var place = Vector3.Lerp(
            Vector3.Lerp(places[above, before], places[above, before + 1], round - before),
            Vector3.Lerp(places[above + 1, before], places[above + 1, before + 1], round - before), down - above);
        if (column < 0) place *= mirror;
        return place + (Outwards(place) * lift);
    }

    /// <summary>Returns the position on the face that is at x and y when seen from the front, moved forward by a distance.</summary>
    public Vector3 On(float x, float y, float lift = 0)
    {
        float front = 0, side = MathF.Abs(x);
        foreach (var (a, b, c) in faces)
        {
            float area = Area(a, b, c), first = Area(b, c, new(side, y, 0)) / area, last = Area(a, b, new(side, y, 0)) / area;
            if (first >= -1e-4f && last >= -1e-4f && first + last <= 1.0002f) front = MathF.Max(front, (a.Z * first) + (b.Z * (1 - first - last)) + (c.Z * last));
        }

        return new Vector3(x, y, front + lift);

        static float Area(Vector3 a, Vector3 b, Vector3 c) => ((b.X - a.X) * (c.Y - a.Y)) - ((b.Y - a.Y) * (c.X - a.X));
    }

    private static Vector3 PlaceOf(int row, int column)
    {
        var (x, y, z) = rows[row][Math.Min(column, Front - 1)];
        if (column < Front) return Raise(x, y, z);
        var (sin, cos) = MathF.SinCos((column - Front + 1f) / (Columns - Front) * MathF.PI / 2);
        return Raise(x * cos * (1 + (0.12f * sin)), Mathx.Lerp(y, back[row].Y, sin), Mathx.Lerp(z, back[row].Z, sin));
    }

    private static Vector3 Raise(float x, float y, float z) => (new Vector3(x, y, z) / 1000) + new Vector3(0, 1.5f, 0);

    /// <summary>Adjusts a position on the head to this person's jaw, chin and nose.</summary>
    private Vector3 Mould(Vector3 place)
    {
        float below = Mathx.SmoothStep((1.605f - place.Y) / 0.08f), chin = Mathx.SmoothStep((1.54f - place.Y) / 0.04f) * Mathx.SmoothStep(place.Z / 0.06f);
        float nose = Face.Nearness(place, new(0, 1.574f, 0.124f), 0.042f) * look.Nose;
        place.X *= 1 + (0.17f * look.Jaw * below) + (0.45f * nose);
        return place + new Vector3(0, (-0.014f * look.Chin * chin) - (0.003f * nose), (0.004f * look.Chin * chin) + (0.014f * nose));
    }

    // ---- Parts -----------------------------------------------------------------------------------------------

    public void AddTo(MeshBuilder head)
    {
        var skin = new MeshBuilder { Uv1 = Face.ToTextureCoordinates };
        foreach (var (a, b, c) in faces)
        {
            // Only the nose has hard edges.
            var middle = (a + b + c) / 3;
            skin.Crease = middle is { X: < 0.02f, Y: > 1.55f and < 1.6f, Z: > 0 } ? 50 : 90;
            skin.Triangle(a, b, c).Triangle(c * mirror, b * mirror, a * mirror);
        }

        head.Add(skin.Paint((place, normal, _) => Complexion(place) * (1 - (0.22f * MathF.Max(0, -normal.Y)) - (0.1f * MathF.Abs(normal.X) * Face.Nearness(place, new(0, 1.58f, 0.11f), 0.05f)))));
        head.Uv1 = Face.ToTextureCoordinates;
        foreach (float side in (ReadOnlySpan<float>)[-1, 1])
        {
            AddLid(head, side);
            AddBrow(head, side);
            AddEar(head, side);
        }

        AddMouth(head);
        head.Uv1 = null;
    }

    /// <summary>Returns the skin colour, redder on cheeks and nose.</summary>
    private Color Complexion(Vector3 place)
    {
        float red = (Face.Nearness(place, new(0.062f, 1.566f, 0.088f), 0.062f) * 0.6f) + (Face.Nearness(place, new(0, 1.573f, 0.13f), 0.03f) * (0.5f + (0.4f * look.Nose)));
        return Color.Lerp(look.Skin, look.Skin * new Color(0.98f, 0.7f, 0.62f), red);
    }

    /// <summary>Adds the upper lid, which lies around the eyeball, and the lashes as a dark line at its edge.</summary>
    private void AddLid(MeshBuilder head, float side)
    {
        const int parts = 6;
        var eye = Eye * new Vector3(side, 1, 1);
        head.Crease = 60;
        for (int i = 0; i < parts; i++)
        {
            Add(look.Skin * 0.92f, 0, 30, 1.05f);
            Add(look.HairColor * 0.4f, -12 - (3 * look.Lashes), 2, 1.11f);

            void Add(Color color, float low, float high, float size)
            {
                head.Color = color;
                var (a, b, c, d) = (At(i, high, size * 0.99f), At(i + 1, high, size * 0.99f), At(i + 1, low, size), At(i, low, size));
                if (side > 0) head.Quad(a, d, c, b);
                else head.Quad(a, b, c, d);
            }
        }

        Vector3 At(int part, float up, float size)
        {
            float across = ((part / (float)parts * 2) - 1) * 58 * Mathx.DegreesToRadians;
            float open = 24 + (7 * look.Awake), corner = across > 0 ? 24 - (14 * look.Lashes) : 24;
            float lift = (open - (corner * MathF.Pow(MathF.Abs(across) / 1.02f, 2.4f)) + (up * (1 - (0.5f * MathF.Abs(across))))) * Mathx.DegreesToRadians;
            if (part == parts && up < 3) size += 0.16f * look.Lashes;
            return eye + (new Vector3(MathF.Sin(across) * MathF.Cos(lift) * side, MathF.Sin(lift), MathF.Cos(across) * MathF.Cos(lift)) * EyeRadius * size);
        }
    }

    private void AddBrow(MeshBuilder head, float side)
    {
        head.Color = look.HairColor * 0.65f;
        head.Crease = 30;
        float tilt = 0.006f * look.Frown, thick = 0.006f * look.Brows;
        head.Sweep(
            [On(0.02f * side, 1.649f - tilt, 0.001f), On(0.047f * side, 1.6555f, 0.001f), On(0.073f * side, 1.645f + (tilt / 2))],
            [thick * 0.7f, thick, thick * 0.2f], 4);
    }

    private void AddEar(MeshBuilder head, float side)
    {
        ReadOnlySpan<Vector3> rim = [new(95, 128, 0), new(108, 137, -14), new(113, 128, -27), new(110, 105, -26), new(100, 84, -12), new(94, 84, 0)];
        Vector3 middle = new(99, 112, -8), behind = new(92, 108, -24);
        head.Crease = 40;
        for (int i = 0; i < rim.Length; i++)
        {
            head.Color = look.Skin * new Color(0.98f, 0.8f, 0.74f);
            Add(middle, rim[i], rim[(i + 1) % rim.Length]);
            head.Color = look.Skin * 0.95f;
            Add(behind, rim[(i + 1) % rim.Length], rim[i]);
        }

        void Add(Vector3 a, Vector3 b, Vector3 c)
        {
            (a, b, c) = (Raise(a.X * side, a.Y, a.Z), Raise(b.X * side, b.Y, b.Z), Raise(c.X * side, c.Y, c.Z));
            if (side > 0) head.Triangle(a, b, c);
            else head.Triangle(a, c, b);
        }
    }

    private void AddMouth(MeshBuilder head)
    {
        const int parts = 6;
        float full = 0.0085f + (0.003f * look.Lips);
        var lips = look.Skin * Color.Lerp(new Color(0.94f, 0.74f, 0.7f), new Color(0.92f, 0.55f, 0.52f), look.Lips);
        head.Crease = 60;
        for (int i = 0; i < parts; i++)
        {
            Add(lips, -full, 0);
            if (look.Lips > 0) Add(lips * 0.92f, 0, full * 0.6f);
            Add(look.Skin * new Color(0.45f, 0.26f, 0.24f), -0.0012f, 0.002f, 0.003f);

            void Add(Color color, float low, float high, float lift = 0.002f)
            {
                head.Color = color;
                head.Quad(At(i, low, lift), At(i, high, lift), At(i + 1, high, lift), At(i + 1, low, lift));
            }
        }

        // Returns a position on the asymmetric mouth. Parts run right to left; "up" is measured from the line between the lips, "lift" from the skin.
        Vector3 At(int part, float up, float lift)
        {
            float across = 1 - (part / (float)parts * 2), height = 0.15f + (0.85f * (1 - (across * across)));
            return On(across * 0.026f, 1.5365f + (((0.0075f * across * across) + (0.002f * across)) * look.Smile) + (up * height), lift);
        }
    }
}
