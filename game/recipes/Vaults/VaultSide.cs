namespace Recipes.Vaults;

/// <summary>One side of a vault, as one sees it from the middle.</summary>
/// <param name="Outward">Where it looks.</param>
/// <param name="Along">To the right.</param>
/// <param name="Reach">How far its outer edge is away.</param>
internal readonly record struct VaultSide(Vector3 Outward, Vector3 Along, float Reach)
{
    /// <param name="right">How far to the right of the middle.</param>
    /// <param name="depth">How far inside the outer edge.</param>
    public Vector3 At(float right, float depth, float height) => (Outward * (Reach - depth)) + (Along * right) + new Vector3(0, height, 0);
}
