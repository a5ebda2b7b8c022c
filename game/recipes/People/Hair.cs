/*
 * Turns a person's look into hair and beard triangles on a head that is already built. AddTo
 * gathers the cap, the locks for the style and extras such as a bun, curls or a beard in one
 * builder, tints it and merges it into the caller's. Cap, locks and beard take positions from
 * Head.At, so they follow this person's jaw and chin, while bun and curls sit at fixed places in
 * metres. The head must be built with the rows that Covered returns for the same look; otherwise
 * skin is missing where no cap hides the gap.
 */
namespace Recipes.People;

/// <summary>Hair and beards: a cap close to the head, with locks over it. Positions are columns and rows in the grid of <see cref="Head"/>.</summary>
internal sealed class Hair(PersonLook look, Head shape)
{
    /// <summary>For each column in the grid of <see cref="Head"/>, the row down to which hair covers the head.</summary>
    private static readonly float[] hairline = [2.45f, 2.4f, 2.4f, 2.7f, 4.6f, 5.6f, 9.2f, 10.2f];

    /// <summary>For each column of the face in the grid of <see cref="Head"/>, the row at which a beard begins.</summary>
    private static readonly float[] jawline = [10.75f, 10.7f, 10.2f, 9.3f, 6.4f];

    /// <summary>
    /// The last lock goes from column 6.9 to -6.8. That is a short step, because columns 7 and -7
    /// are the same line down the back of the head.
    /// </summary>
    private static readonly Lock[] tousled =
    [
        // Swept over the forehead from the parting.
        new(0.05f, new(-1.5f, 1.3f, 0.006f), new(0.1f, 1.8f, 0.02f), new(1.7f, 2.3f, 0.02f), new(3f, 3.5f, 0.01f)),
        new(0.042f, new(-1.5f, 1.8f, 0.006f), new(-0.5f, 2.2f, 0.016f), new(0.5f, 2.7f, 0.014f), new(1.6f, 3.3f, 0.01f)),
        new(0.05f, new(-1.7f, 0.9f, 0.006f), new(0.6f, 1.2f, 0.024f), new(2.6f, 1.8f, 0.024f), new(4f, 3.4f, 0.016f)),
        new(0.044f, new(-1.5f, 1.4f, 0.006f), new(-2.3f, 2f, 0.017f), new(-3f, 2.7f, 0.013f), new(-3.4f, 4.1f, 0.006f)),
        .. Both(
            new(0.05f, new(4f, 1.4f, 0.004f), new(4.2f, 2.6f, 0.015f), new(4.2f, 4f, 0.01f), new(3.9f, 6.4f, 0.002f)),
            new(0.06f, new(5f, 0.8f, 0.006f), new(5.2f, 2.2f, 0.016f), new(5.2f, 4.2f, 0.017f), new(5.1f, 6.6f, 0.018f)),
            new(0.065f, new(6f, 0.5f, 0.006f), new(6f, 2.4f, 0.018f), new(6f, 6f, 0.018f), new(6f, 10f, 0.014f))),
        new(0.07f, new(4f, 0.4f, 0.006f), new(6f, 1.3f, 0.018f), new(6.9f, 4f, 0.022f), new(-6.8f, 9.6f, 0.018f)),
    ];

    /// <summary>Loose strands that frame the face, for hair that is tied or pinned up.</summary>
    private static readonly Lock[] combed =
    [
        .. Both(
            new(0.05f, new(0.2f, 1.9f, 0.006f), new(1.6f, 2.1f, 0.016f), new(3f, 2.6f, 0.014f), new(4.6f, 3.6f, 0.008f)),
            new(0.024f, new(2.4f, 2.2f, 0.006f), new(3.5f, 3.2f, 0.012f), new(3.8f, 6f, 0.01f), new(3.4f, 9.4f, 0.012f))),
    ];

    /// <summary>
    /// The two wider pairs end at row 12.5, 0.05 m from the skin, so that they hang clear of the
    /// neck. An End above 0 keeps the tips blunt.
    /// </summary>
    private static readonly Lock[] curtains =
    [
        .. Both(
            new(0.07f, new(0f, 1.2f, 0.006f), new(1.8f, 2f, 0.018f), new(3.6f, 4f, 0.016f), new(3.95f, 10.5f, 0.02f), 0.3f),
            new(0.09f, new(0.4f, 0.6f, 0.006f), new(3.4f, 1.5f, 0.018f), new(4.4f, 4.4f, 0.024f), new(4.7f, 12.5f, 0.05f), 0.4f),
            new(0.12f, new(2f, 0.4f, 0.006f), new(4.8f, 1.6f, 0.018f), new(5.2f, 5f, 0.026f), new(5.6f, 12.5f, 0.05f), 0.5f)),
    ];

    /// <summary>
    /// This style has no cap, so the roots start low, at rows 2.8 to 3.6, and just 2 mm from the
    /// skin. The lock at column 6.95 is not mirrored, as its copy would lie almost on top of it.
    /// </summary>
    private static readonly Lock[] wreath =
    [
        .. Both(
            new(0.05f, new(4.1f, 3.6f, 0.002f), new(4.2f, 4.4f, 0.012f), new(4.2f, 5.4f, 0.012f), new(4f, 7.2f, 0.004f)),
            new(0.085f, new(4.7f, 3f, 0.002f), new(4.9f, 4.2f, 0.016f), new(5.1f, 5.6f, 0.024f), new(5.3f, 8f, 0.026f), 0.3f),
            new(0.1f, new(5.6f, 2.8f, 0.002f), new(5.8f, 4.4f, 0.014f), new(5.9f, 6.6f, 0.02f), new(6f, 9.6f, 0.024f), 0.4f)),
        new(0.12f, new(6.95f, 2.8f, 0.002f), new(6.95f, 4.4f, 0.014f), new(6.95f, 6.8f, 0.02f), new(6.95f, 10.4f, 0.024f), 0.4f),
    ];

    private static readonly Noise strands = new(3);

    /// <summary>
    /// A strand of hair through four positions. Their x and y are column and row in the grid of <see cref="Head"/>, z is the distance from
    /// the skin.
    /// </summary>
    /// <param name="End">The width at the tip, as a fraction of <paramref name="Width"/>.</param>
    private readonly record struct Lock(float Width, Vector3 Root, Vector3 Over, Vector3 Bend, Vector3 Tip, float End = 0);

    /// <summary>Returns for each column in the grid of <see cref="Head"/> the row above which hair hides the skin; empty if it hides none.</summary>
    public static ReadOnlySpan<float> Covered(PersonLook look) => look.Hair is HairStyle.None or HairStyle.Wreath ? [] : hairline;

    public void AddTo(MeshBuilder head)
    {
        // A separate builder lets the tint at the end reach all of the hair but none of the skin.
        var hair = new MeshBuilder { Color = look.HairColor, Crease = 30 };
        // Tests the same rows that Head uses to leave out skin, so cap and gap go together.
        if (Covered(look).Length > 0) AddCap(hair);
        var locks = look.Hair switch
        {
            HairStyle.Short => tousled,
            HairStyle.Tied or HairStyle.Bun => combed,
            HairStyle.Long => curtains,
            HairStyle.Wreath => wreath,
            _ => [],
        };

        // A hat covers the upper ones.
        foreach (var some in locks)
            if (look.Hat == Hat.None || some.Over.Y > 2.5f) AddLock(hair, some);
        // The ellipsoid reaches down to y = 1.735, below the crown at 1.751, so it overlaps the
        // head instead of floating.
        if (look.Hair == HairStyle.Bun) hair.Add(new MeshBuilder { Color = look.HairColor, Crease = 30 }.Sphere(default, 1, 1).Deform(static place => place * new Vector3(0.058f, 0.05f, 0.055f)), new Vector3(0, 1.785f, -0.055f));
        if (look.Hair == HairStyle.Curls) AddCurls(hair);
        if (look.Beard is Beard.Full or Beard.Long) AddBeard(hair);
        // Full and long beards get a moustache too. Its tips stop at row 10.6, within the beard,
        // but droop to row 12 when it is worn alone.
        if (look.Beard != Beard.None)
            foreach (var some in Both(new Lock(0.02f, new(0, 9.2f, 0), new(0.9f, 9.3f, 0.006f), new(2.1f, 9.9f, 0.006f), new(2.9f, look.Beard == Beard.Moustache ? 12f : 10.6f, 0.004f)))) AddLock(hair, some);
        // Faces that point straight up get a factor of 1.12 before noise, and vertical or downward
        // ones 0.92. Scaling by 40 makes one unit of noise 25 mm long.
        head.Add(hair.PaintFaces(static (place, normal, color) => color * (0.92f + (0.2f * Math.Clamp(normal.Y, 0, 1)) + (0.08f * strands.At(place * 40)))));
    }

    /// <summary>
    /// Returns the given locks, followed by copies with negated columns, which Head.At places on
    /// the left. Width and End stay the same.
    /// </summary>
    private static Lock[] Both(params ReadOnlySpan<Lock> right)
    {
        var flip = new Vector3(-1, 1, 1);
        return [.. right, .. right.ToArray().Select(some => some with { Root = some.Root * flip, Over = some.Over * flip, Bend = some.Bend * flip, Tip = some.Tip * flip })];
    }

    /// <summary>
    /// Covers the head from the crown to the hairline. Head keeps skin for at least half a row
    /// under the edge: where the hairline is at 4.6, skin starts at row 4.
    /// </summary>
    private void AddCap(MeshBuilder hair)
    {
        const int rows = 4;
        // Runs from -7 to 6, so that the last quad ends at column 7, where it meets the first one
        // at the back.
        for (int column = 1 - hairline.Length; column < hairline.Length - 1; column++)
        {
            for (int row = 0; row < rows; row++)
            {
                var (a, b, c, d) = (At(column, row), At(column + 1, row), At(column + 1, row + 1), At(column, row + 1));
                // In row 0 all columns meet at the crown, so this triangle would have no area.
                if (row > 0) hair.Triangle(a, c, b);
                hair.Triangle(a, d, c);
            }
        }

        // The lowest row lies 2 mm under the skin, which closes the gap below the cap; the others
        // are 13 mm above it.
        Vector3 At(int column, int row) => shape.At(column, row * hairline[Math.Abs(column)] / rows, row == rows ? -0.002f : 0.013f);
    }

    /// <summary>
    /// Builds a lock as a three-sided tube through its four points. Left and right follow from the
    /// outward direction and the path, so mirrored locks need no change of winding.
    /// </summary>
    private void AddLock(MeshBuilder hair, Lock some)
    {
        ReadOnlySpan<Vector3> points = [some.Root, some.Over, some.Bend, some.Tip];
        ReadOnlySpan<float> widths = [0.7f, 1, 0.85f, some.End];
        Span<Vector3> path = stackalloc Vector3[4], left = stackalloc Vector3[4], ridge = stackalloc Vector3[4], right = stackalloc Vector3[4];
        for (int i = 0; i < 4; i++) path[i] = shape.At(points[i].X, points[i].Y, points[i].Z);
        for (int i = 0; i < 4; i++)
        {
            var up = Head.Outwards(path[i]);
            float width = some.Width * widths[i];
            // The direction comes from both neighbours, or from the one that exists at root and
            // tip. A width of 50 mm puts the ridge 11 mm above the path and the edges 6 mm below
            // it.
            var aside = Vector3.Normalize(Vector3.Cross(up, path[Math.Min(i + 1, 3)] - path[Math.Max(i - 1, 0)])) * (width / 2);
            (left[i], ridge[i], right[i]) = (path[i] - aside - (up * (width * 0.12f)), path[i] + (up * (width * 0.22f)), path[i] + aside - (up * (width * 0.12f)));
        }

        for (int i = 0; i < 3; i++)
        {
            Add(left[i], left[i + 1], ridge[i + 1], ridge[i]);
            Add(ridge[i], ridge[i + 1], right[i + 1], right[i]);
            Add(right[i], right[i + 1], left[i + 1], left[i]);
        }

        void Add(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
        {
            hair.Triangle(a, b, d);
            // With an End of 0, left, ridge and right coincide at the tip, and the second triangle
            // would be empty.
            if (b != c) hair.Triangle(b, c, d);
        }
    }

    private void AddCurls(MeshBuilder hair)
    {
        for (int i = 0; i < 22; i++)
        {
            // Distributed in a spiral, like the seeds of a sunflower.
            var (sin, cos) = MathF.SinCos(i * 2.39996f);
            // Height falls from 1 to -0.25, and side is the matching radius on a unit sphere.
            float up = 1 - (i / 21f * 1.25f), side = MathF.Sqrt(1 - (up * up));
            var way = new Vector3(sin * side, up, cos * side);
            // Leaves the face free: skips curls that are at the front and not high up.
            if (way.Z > 0.55f && up < 0.45f) continue;
            var place = new Vector3(0, 1.645f, -0.018f) + (way * new Vector3(0.102f, 0.108f, 0.112f));
            // Curls are largest at the front, up to 51 mm in radius, and smallest at the back.
            // Each is turned about its own centre before it is moved, so their facets differ.
            hair.Add(new MeshBuilder { Color = look.HairColor, Crease = 30 }.Sphere(default, 0.043f + (0.008f * cos), 0), Matrix4x4.CreateFromQuaternion(Mathx.Euler(i * 40, i * 70, 0)) * Matrix4x4.CreateTranslation(place));
        }
    }

    /// <summary>
    /// Hangs a sheet from the jawline over the five face columns on each side, sharing the middle
    /// one, then folds it back under the chin.
    /// </summary>
    private void AddBeard(MeshBuilder hair)
    {
        const int rows = 4;
        float length = look.Beard == Beard.Long ? 0.15f : 0.035f;
        for (int column = 1 - jawline.Length; column < jawline.Length - 1; column++)
        {
            for (int row = 0; row < rows; row++)
            {
                var (a, b, c, d) = (At(column, row), At(column + 1, row), At(column + 1, row + 1), At(column, row + 1));
                hair.Triangle(a, c, b).Triangle(a, d, c);
            }
        }

        Vector3 At(int column, int row)
        {
            float down = row / (rows - 1f), edge = jawline[Math.Abs(column)];
            // The extra row pulls the lower edge in towards the throat, which closes the beard
            // from below.
            if (row == rows) return new Vector3(column * 0.008f, 1.49f - (length * 0.3f), 0.03f);
            var place = shape.At(column, Mathx.Lerp(edge, 13, down), row == 0 ? -0.001f : 0.014f);
            // The drop grows with the square of the way down and shrinks to the sides: at row 13,
            // a long beard falls 150 mm in the middle but 30 mm at column 4.
            float fall = down * down * (1 - (MathF.Abs(column) * 0.2f));
            return new Vector3(place.X * (1 - (length * 2 * down * down)), place.Y - (length * fall), place.Z + (0.01f * fall));
        }
    }
}
