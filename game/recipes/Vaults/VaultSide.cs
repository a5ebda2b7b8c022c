namespace Recipes.Vaults;

/// <summary>One side of a vault, as seen from its centre.</summary>
/// <param name="Outward">The direction out of the vault.</param>
/// <param name="Along">The direction to the right.</param>
/// <param name="Reach">Distance from the centre to its outer edge.</param>
internal readonly record struct VaultSide(Vector3 Outward, Vector3 Along, float Reach)
{
    /// <param name="right">Distance to the right of the middle.</param>
    /// <param name="depth">Distance inside of the outer edge.</param>
    public Vector3 At(float right, float depth, float height) => (Outward * (Reach - depth)) + (Along * right) + new Vector3(0, height, 0);
}
