using Engine.Physics;

namespace Engine.Assets.Kinds;

/// <summary>Triangles to collide with, with the tree that was built over them.</summary>
internal sealed class CollisionMeshKind : AssetKind<CollisionMesh>
{
    public override string Name => "collision";

    protected override CollisionMesh Decode(AssetData data) => CollisionMesh.Read(new MemoryStream(data.Reader.ReadBytes().ToArray()));

    protected override void Encode(CollisionMesh mesh, AssetWriter to)
    {
        using var content = new MemoryStream();
        mesh.Write(content);
        to.Data.WriteBytes(content.ToArray());
    }
}
