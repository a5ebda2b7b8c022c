using Engine.Physics;

namespace Engine.Assets.Kinds;

/// <summary>The asset type of collision meshes, including their search tree.</summary>
internal sealed class CollisionMeshKind : AssetKind<CollisionMesh>
{
    public override string Name => "collision";

    protected override CollisionMesh Decode(AssetData data) => CollisionMesh.Read(data.Reader);

    protected override void Encode(CollisionMesh asset, AssetWriter to) => asset.Write(to.Data);
}
