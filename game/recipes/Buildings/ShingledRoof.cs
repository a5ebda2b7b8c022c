namespace Recipes.Buildings;

/// <summary>A gable roof over walls whose top is at height 0. Its ridge runs along x and sags a little; its eaves flare.</summary>
internal sealed class ShingledRoof(float width, float depth, float height)
{
    private const float Overhang = 0.55f;

    /// <summary>Overlap of adjacent shingles in a row: their slopes differ slightly, so without it there would be gaps.</summary>
    private const float Lap = 0.02f;

    public Color Tiles { get; init; }

    public Color Timber { get; init; }

    /// <summary>Half of the roof's length along the ridge, with the overhang.</summary>
    private float HalfLength => (width / 2) + (Overhang * 0.8f);

    private float HalfDepth => (depth / 2) + Overhang;

    private float Drop => height * HalfDepth / (depth / 2);

    /// <summary>Length of a slope from the ridge to the eaves.</summary>
    private float SlopeLength => MathF.Sqrt((HalfDepth * HalfDepth) + (Drop * Drop));

    public MeshBuilder Build(SeededRandom dice)
    {
        var side = BuildSide(dice);
        var roof = new MeshBuilder { Crease = 20 };
        float slope = MathF.Atan2(Drop, HalfDepth) * Mathx.RadiansToDegrees;
        for (int i = 0; i < 2; i++)
            roof.Add(side, Matrix4x4.CreateFromQuaternion(Mathx.Euler(0, i * 180, 0) * Mathx.Euler(-slope, 0, 0)) * Matrix4x4.CreateTranslation(0, height + 0.1f, 0));
        roof.Color = Tiles * 0.82f;
        for (int i = 0; i < 6; i++)
            roof.Beam(new Vector3(Mathx.Lerp(-HalfLength, HalfLength, i / 6f), height + 0.19f, 0), new Vector3(Mathx.Lerp(-HalfLength, HalfLength, (i + 1) / 6f), height + 0.19f, 0), 0.36f, 0.16f);
        return roof.Deform(point =>
        {
            float along = point.X / HalfLength, out_ = MathF.Abs(point.Z) / HalfDepth;
            return point + new Vector3(0, (0.28f * out_ * out_ * out_) - (0.16f * (1 - (along * along)) * (1 - out_)), 0);
        });
    }

    /// <summary>Builds the two slopes without shingles, for shadows and collisions.</summary>
    /// <param name="hasUnderside">Whether the slopes also have faces below, for collisions from below.</param>
    public MeshBuilder BuildOutline(bool hasUnderside = false)
    {
        var (ridge, eaves) = (new Vector3(HalfLength, height, 0), new Vector3(HalfLength, height - Drop, HalfDepth));
        static Vector3 Mirror(Vector3 point, float x, float z) => new(point.X * x, point.Y, point.Z * z);
        var far = Mirror(ridge, -1, 1);
        var outline = new MeshBuilder().Quad(Mirror(eaves, -1, -1), far, ridge, Mirror(eaves, 1, -1)).Quad(eaves, ridge, far, Mirror(eaves, -1, 1));
        return hasUnderside ? outline.Quad(Mirror(eaves, 1, -1), ridge, far, Mirror(eaves, -1, -1)).Quad(Mirror(eaves, -1, 1), far, ridge, eaves) : outline;
    }

    /// <summary>Builds one slope lying flat: rows of shingles from the ridge at z = 0 to the eaves along -z, and the boards at both ends.</summary>
    private MeshBuilder BuildSide(SeededRandom dice)
    {
        var side = new MeshBuilder { Crease = 20 };
        int rows = (int)MathF.Round(SlopeLength / 0.52f);
        for (int row = 0; row < rows; row++)
        {
            for (float left = -HalfLength; left < HalfLength - 0.2f;)
            {
                float right = MathF.Min(left + dice.Between(0.5f, 0.95f), HalfLength), end = ((row + 1.12f) * SlopeLength / rows) + dice.Between(-0.04f, 0.05f);
                if (HalfLength - right < 0.3f) right = HalfLength;
                side.Color = dice.Shade(Tiles, 0.13f);
                bool isOverhanging = row >= rows - 2 || left < -width / 2 || right > width / 2;
                AddShingle(side, left, MathF.Min(right + Lap, HalfLength), row * SlopeLength / rows, MathF.Min(end, SlopeLength + 0.05f), isOverhanging);
                left = right;
            }
        }

        side.Color = Timber * 0.9f;
        foreach (float end in (ReadOnlySpan<float>)[-HalfLength, HalfLength])
            for (int i = 0; i < 4; i++) side.Box(new Vector3(end, -0.03f, -(i + 0.5f) * SlopeLength / 4), new Vector3(0.09f, 0.26f, SlopeLength / 4));
        return side;
    }

    /// <summary>Adds a shingle with its top and lower end, and with its underside where the roof overhangs the walls.</summary>
    /// <param name="from">Distance of its upper end from the ridge.</param>
    private static void AddShingle(MeshBuilder side, float left, float right, float from, float to, bool isOverhanging)
    {
        var (a, b) = (new Vector3(left, 0.02f, -from), new Vector3(right, 0.02f, -from));
        var (c, d) = (new Vector3(right, 0.1f, -to), new Vector3(left, 0.1f, -to));
        var down = new Vector3(0, -0.09f, 0);
        side.Quad(a, b, c, d).Quad(d, c, c + down, d + down);
        if (!isOverhanging) return;
        side.Color *= 0.6f;
        // The underside meets the upper edge of the top, to avoid a gap between the rows.
        side.Quad(d + down, c + down, b, a);
    }
}
