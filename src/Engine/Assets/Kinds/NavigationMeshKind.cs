using Engine.Navigation;

namespace Engine.Assets.Kinds;

/// <summary>The ground of a scene that can be walked on.</summary>
internal sealed class NavigationMeshKind : AssetKind<NavigationMeshData>
{
    public override string Name => "navigation";

    protected override NavigationMeshData Decode(AssetData data) => NavigationMeshData.Read(new MemoryStream(data.Reader.ReadBytes().ToArray()));

    protected override void Encode(NavigationMeshData mesh, AssetWriter to)
    {
        using var content = new MemoryStream();
        mesh.Write(content);
        to.Data.WriteBytes(content.ToArray());
    }
}
