using Engine.Navigation;
using Engine.Physics;

namespace Engine.Assets.Kinds;

/// <summary>Assets that know themselves how they are stored.</summary>
internal abstract class StreamedKind<TAsset>(string name, Func<Stream, TAsset> read, Action<TAsset, Stream> write) : AssetKind<TAsset>
    where TAsset : EngineObject
{
    public override string Name => name;

    protected override TAsset Decode(AssetData data) => read(new MemoryStream(data.Reader.ReadBytes().ToArray()));

    protected override void Encode(TAsset asset, AssetWriter to)
    {
        using var content = new MemoryStream();
        write(asset, content);
        to.Data.WriteBytes(content.ToArray());
    }
}

/// <summary>Triangles to collide with, with the tree that was built over them.</summary>
internal sealed class CollisionMeshKind() : StreamedKind<CollisionMesh>("collision", CollisionMesh.Read, static (mesh, stream) => mesh.Write(stream));

/// <summary>The ground of a scene that can be walked on.</summary>
internal sealed class NavigationMeshKind() : StreamedKind<NavigationMeshData>("navigation", NavigationMeshData.Read, static (mesh, stream) => mesh.Write(stream));
