/*
 * Passes the reader and writer straight to NavigationMeshData, which defines the stored layout;
 * loading also calls Prepare on the data read.
 */
using Engine.Navigation;

namespace Engine.Assets.Kinds;

/// <summary>The asset type of navigation meshes.</summary>
internal sealed class NavigationMeshKind : AssetKind<NavigationMeshData>
{
    public override string Name => "navigation";

    protected override NavigationMeshData Decode(AssetData data) => NavigationMeshData.Read(data.Reader).Prepare();

    protected override void Encode(NavigationMeshData asset, AssetWriter to) => asset.Write(to.Data);
}
