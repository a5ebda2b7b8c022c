/*
 * Packs a prefab that uses a glTF model and checks the loaded object, mesh and material. The
 * triangle's buffer is binary, so the test writes it separately, and must do so before Pack reads
 * the model.
 */
using Engine.Graphics;
using Engine.Rendering;

namespace Packer.Tests;

public sealed class ModelTests
{
    /// <summary>A glTF model of one red triangle that faces +z, on an object that is moved and rotated.</summary>
    private const string Triangle = """
        {
          "asset": { "version": "2.0" }, "scene": 0, "scenes": [{ "nodes": [0] }],
          "nodes": [{ "name": "Leaf", "mesh": 0, "translation": [1, 2, 3], "rotation": [0, 0.70710678, 0, 0.70710678] }],
          "meshes": [{ "name": "Blade", "primitives": [{ "attributes": { "POSITION": 0 }, "indices": 1, "material": 0 }] }],
          "materials": [{ "name": "Red", "pbrMetallicRoughness": { "baseColorFactor": [1, 0, 0, 1] } }],
          "buffers": [{ "byteLength": 42, "uri": "leaf.bin" }],
          "bufferViews": [{ "buffer": 0, "byteLength": 36 }, { "buffer": 0, "byteOffset": 36, "byteLength": 6 }],
          "accessors": [
            { "bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3", "min": [0, 0, 0], "max": [1, 1, 0] },
            { "bufferView": 1, "componentType": 5123, "count": 3, "type": "SCALAR" }
          ]
        }
        """;

    [Fact]
    public void Gltf_model_becomes_a_template_in_engine_coordinates()
    {
        using var game = new PackedGame(("plant/leaf.gltf", Triangle), ("bush.prefab", """{ "children": [{ "template": "plant/leaf.gltf" }] }"""));
        using var buffer = new MemoryStream();
        foreach (float number in (float[])[0, 0, 0, 1, 0, 0, 0, 1, 0]) buffer.Write(BitConverter.GetBytes(number));
        // Three 16-bit little-endian indices, 0, 1 and 2, after 36 bytes of positions: the 42
        // bytes that the model declares.
        buffer.Write([0, 0, 1, 0, 2, 0]);
        game.Write("plant/leaf.bin", buffer.ToArray());
        Assert.Empty(game.Pack());

        var leaf = game.Open("bush.prefab.bundle").Load<GameObject>("bush")!.Transform.Find("leaf/Leaf")!;
        // The conversion negates x. The node's quarter turn about y, which takes +z to +x in glTF,
        // therefore points forward to -x.
        Assert.Equal(new Vector3(-1, 2, 3), leaf.Position);
        Assert.Equal(-1, leaf.Forward.X, 3);

        var renderer = leaf.GetComponent<MeshRenderer>()!;
        Assert.Equal(("Blade", new Color32(255, 0, 0)), (renderer.Mesh!.Name, (Color32)renderer.SharedMaterial!.Color));
        // Mirroring x reverses the winding, so the corner order changes too: the last index now
        // leads to glTF's second vertex, (1, 0, 0). That keeps the normal at +z.
        Assert.Equal(new Vector3(-1, 0, 0), renderer.Mesh.Vertices[renderer.Mesh.Indices[2]]);
        Assert.Equal(Vector3.UnitZ, renderer.Mesh.Normals[0]);
        // The prefab refers to the mesh in the model's own bundle and holds no second copy.
        Assert.Same(renderer.Mesh, AssetStore.FindBundle("plant/leaf.gltf.bundle")!.Load<Mesh>("Blade"));
    }
}
