namespace Recipes.Vaults;

/// <summary>One side of a vault, as seen from the vault's centre.</summary>
/// <param name="Outward">The unit vector out of the vault.</param>
/// <param name="Along">The unit vector to the right.</param>
/// <param name="Reach">Distance from the centre to the outer edge, in metres.</param>
internal readonly record struct VaultSide(Vector3 Outward, Vector3 Along, float Reach)
{
    /// <summary>Returns a position near this side, relative to the vault's centre.</summary>
    /// <param name="right">Distance to the right of the side's middle.</param>
    /// <param name="depth">Distance inwards from the outer edge.</param>
    public Vector3 At(float right, float depth, float height) => (Outward * (Reach - depth)) + (Along * right) + new Vector3(0, height, 0);
}
