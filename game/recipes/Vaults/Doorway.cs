namespace Recipes.Vaults;

/// <summary>A doorway at the edge of a vault. Its baked light is always the same, so that any vault can be on the other side.</summary>
/// <param name="Middle">The centre on the ground, at the outer edge.</param>
/// <param name="Along">The unit vector along its width.</param>
internal readonly record struct Doorway(Vector3 Middle, Vector3 Along)
{
    public const float Width = 2.8f;

    /// <summary>Distance from the doorway within which its light is blended into that of the vault, in metres.</summary>
    private const float Reach = 2.4f;

    private static readonly Vector3 light = new(0.17f, 0.17f, 0.2f);

    public Vector3 Blend(Vector3 found, Vector3 place, Vector3 facing)
    {
        var way = (place - Middle) with { Y = 0 };
        float aside = MathF.Abs(Vector3.Dot(way, Along)), beside = MathF.Max(0, aside - (Width / 2));
        float inside = (way - (Along * Vector3.Dot(way, Along))).Length();
        float share = Mathx.SmoothStep(1 - (MathF.Sqrt((inside * inside) + (beside * beside)) / Reach));

        // It is darker where floor and walls meet.
        float edge = facing.Y > 0.5f ? MathF.Max(0, (Width / 2) - aside) : place.Y;
        return Vector3.Lerp(found, light * (1 - (0.45f * MathF.Exp(-edge / 0.35f))), share);
    }
}
