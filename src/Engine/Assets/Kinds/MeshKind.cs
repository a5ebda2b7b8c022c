/*
 * Stores meshes as a fixed sequence of blocks and supplies a cube as a placeholder. Decode builds
 * the finished Mesh directly and hands it to GpuUploads; Fill later makes sure that its buffers
 * exist. Encode must write the same blocks in the same order, since only their position tells them
 * apart.
 */
using Engine.Graphics;

namespace Engine.Assets.Kinds;

/// <summary>The asset type of meshes. Vertices are stored in the GPU's memory layout.</summary>
internal sealed class MeshKind : AssetKind<Mesh>
{
    /// <summary>A placeholder mesh: a cube with sides of a metre.</summary>
    public static Mesh Missing => field ? field! : field = CreateBlock();

    public override string Name => "mesh";

    protected override Mesh Decode(AssetData data)
    {
        var from = data.Reader;
        var mesh = new Mesh
        {
            Vertices = from.ReadValues<Vector3>(),
            Normals = from.ReadValues<Vector3>(),
            Tangents = from.ReadValues<Vector4>(),
            Colors = from.ReadValues<Color32>(),
            BoneWeights = from.ReadValues<BoneWeight>(),
            BindPoses = from.ReadBlock<Matrix4x4>(),
        };
        // The number of channels isn't stored. Changing Mesh.UvChannels would shift everything
        // that follows in existing data.
        for (int channel = 0; channel < Mesh.UvChannels; channel++) mesh.SetUvs(channel, from.ReadValues<Vector2>());
        mesh.SetIndices(from.ReadValues<int>(), from.ReadValues<SubMesh>());
        // The arguments are read from left to right: name, offsets, normals, as Encode writes
        // them.
        for (int left = from.ReadLength(); left > 0; left--)
            mesh.AddBlendShape(new BlendShape(from.ReadText(), from.ReadBlock<Vector3>(), from.ReadBlock<Vector3>()));
        mesh.Bounds = from.Read<Bounds>();
        GpuUploads.Run(mesh, static mesh => MeshBuffers.Of(mesh));
        return mesh;
    }

    /// <summary>Uploads the mesh to the GPU if no background thread has done so. Without this, its first draw would be slow.</summary>
    protected override void Fill(Mesh mesh, Mesh decoded, AssetLinks links)
    {
        // Without a ready device there is nothing to upload to, so the mesh is left as it was
        // decoded.
        if (GraphicsDevice.IsReady) MeshBuffers.Of(mesh);
    }

    protected override void Encode(Mesh mesh, AssetWriter to)
    {
        var into = to.Data;
        into.WriteBlock(mesh.Vertices);
        into.WriteBlock(mesh.Normals);
        into.WriteBlock(mesh.Tangents);
        into.WriteBlock(mesh.Colors);
        into.WriteBlock(mesh.BoneWeights);
        into.WriteBlock<Matrix4x4>(mesh.BindPoses);
        for (int channel = 0; channel < Mesh.UvChannels; channel++) into.WriteBlock(mesh.GetUvs(channel));
        into.WriteBlock(mesh.Indices);
        into.WriteBlock<SubMesh>([.. mesh.SubMeshes]);
        into.WriteCount(mesh.BlendShapes.Count);
        foreach (var shape in mesh.BlendShapes)
        {
            into.WriteText(shape.Name);
            into.WriteBlock<Vector3>(shape.Offsets);
            into.WriteBlock<Vector3>(shape.Normals);
        }

        into.Write(mesh.Bounds);
    }

    /// <summary>
    /// Makes a new cube for each call, whereas Missing hands out a shared one.
    /// </summary>
    protected override Mesh CreateStandIn() => CreateBlock();

    private static Mesh CreateBlock()
    {
        var corners = new Vector3[8];
        // The bits of the index choose the corner: bit 0 is x, bit 1 is y, bit 2 is z. The offset
        // centres the cube in x and z and leaves its base at y = 0. Corner 5 is (1, 0, 1), which
        // becomes (0.5, 0, 0.5).
        for (int i = 0; i < corners.Length; i++) corners[i] = new Vector3(i & 1, (i >> 1) & 1, i >> 2) - new Vector3(0.5f, 0, 0.5f);
        var block = new Mesh { Name = "Missing", Vertices = corners };
        // Two triangles for each of the six faces, as indices into the corners above. The first
        // six indices use corners 0 to 3, the face at z = -0.5.
        block.SetTriangles([0, 2, 1, 1, 2, 3, 5, 7, 4, 4, 7, 6, 4, 6, 0, 0, 6, 2, 1, 3, 5, 5, 3, 7, 2, 6, 3, 3, 6, 7, 4, 0, 5, 5, 0, 1]);
        block.RecalculateNormals();
        return block;
    }
}
