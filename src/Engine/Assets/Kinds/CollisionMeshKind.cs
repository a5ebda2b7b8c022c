using Engine.Physics;

namespace Engine.Assets.Kinds;

/// <summary>Triangles to collide with, sorted already.</summary>
internal sealed class CollisionMeshKind : AssetKind<CollisionMesh>
{
    public override string Name => "collision";

    protected override CollisionMesh Decode(AssetData data) => CollisionMesh.Read(data.Reader);

    protected override void Encode(CollisionMesh asset, AssetWriter to) => asset.Write(to.Data);
}
