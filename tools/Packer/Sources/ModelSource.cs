/*
 * Turns a glTF file into separate mesh, texture and material assets, and a template whose
 * renderers link to them. Pack loads the model once, adds the parts under the names from NameOf,
 * and then writes the object tree. The tree refers to a part by a path of the form "file:part", so
 * both sides must form names in the same way. ReadTree and ReadMesh serve single requests, and
 * parse the file anew for each call.
 */
using Engine.Graphics;
using Engine.Rendering;
using SharpGLTF.Schema2;
using Material = Engine.Graphics.Material;
using Mesh = Engine.Graphics.Mesh;

namespace Packer.Sources;

/// <summary>glTF models from other programs: a template of their objects, with meshes, materials and textures.</summary>
/// <remarks>The x axis is mirrored. A "name.mat" next to the model replaces its material of that name.</remarks>
internal sealed class ModelSource : SourceKind, ITreeSource, IMeshSource
{
    public override IReadOnlyList<string> Extensions => [".glb", ".gltf"];

    public override IReadOnlyList<string> Kinds => ["template", "mesh", "material", "texture"];

    public override void Pack(Source source)
    {
        if (Load(source) is not { } model) return;
        foreach (var mesh in model.LogicalMeshes) source.Add(NameOf(mesh), ModelMesh.Read(mesh));
        foreach (var image in model.LogicalImages)
            if (Texture2D.Decode(image.Content.Content.Span, NameOf(image), mips: true) is { } texture) source.Add(NameOf(image), texture);
        // A material with its own .mat file is not added here; LinkToMaterial makes the same check
        // and links to that file instead.
        foreach (var material in model.LogicalMaterials)
            if (source.FindQuietly($"./{NameOf(material)}.mat") is null) source.Add(NameOf(material), ReadMaterial(material, source));

        var asset = new AssetWriter();
        TreeWriter.Write([ReadTree(model, source)], asset);
        source.Add(source.Name, "template", asset);
    }

    public StoredObject? ReadTree(Source source) => Load(source) is { } model ? ReadTree(model, source) : null;

    public Mesh? ReadMesh(Source source, string name)
    {
        if (Load(source) is not { } model) return null;
        if (model.LogicalMeshes.FirstOrDefault(mesh => NameOf(mesh) == name) is { } found) return ModelMesh.Read(found);
        source.Report($"it has no mesh called {name}{NearestName.Hint(name, model.LogicalMeshes.Select(NameOf))}");
        return null;
    }

    /// <summary>
    /// Parses the model, or reports the failure and returns null, so callers only need to stop.
    /// </summary>
    private static ModelRoot? Load(Source source)
    {
        try
        {
            // Buffers and images outside the model file are looked up relative to it. Their names
            // are URIs, so "my%20rock.bin" has to be unescaped to "my rock.bin" first. A missing
            // file throws, which the catch below turns into a report.
            var context = ReadContext.Create(name => source.FindQuietly("./" + Uri.UnescapeDataString(name)) is { } file
                ? source.Read(file)
                : throw new FileNotFoundException($"there is no file {name}."));
            return context.ReadSchema2(new MemoryStream(source.Read()));
        }
        // The library throws exceptions of many types for damaged files.
        catch (Exception exception)
        {
            source.Report($"it is no model, or damaged: {exception.Message}");
            return null;
        }
    }

    // ---- Objects ---------------------------------------------------------------------------------------------

    private static StoredObject ReadTree(ModelRoot model, Source source)
    {
        var root = new GameObject(Path.GetFileName(source.Name), new Transform());
        var objects = new Dictionary<Node, GameObject>();
        // Two passes are needed: a skin can refer to joints anywhere in the tree, so all objects
        // must exist before the first renderer is added.
        foreach (var node in model.DefaultScene.VisualChildren) AddNode(node, root, objects);
        foreach (var (node, made) in objects)
            if (node.Mesh is { } mesh) AddRenderer(node, mesh, made, objects, source);
        return StoredObject.Of(root);
    }

    /// <summary>
    /// Creates the object of a node, attaches it to its parent and registers it in objects, then
    /// does the same for its children, parents first.
    /// </summary>
    private static void AddNode(Node node, GameObject parent, Dictionary<Node, GameObject> objects)
    {
        var made = new GameObject(node.Name ?? "Node", new Transform());
        var placement = node.LocalTransform.GetDecomposed();
        made.Transform.LocalPosition = Mirror(placement.Translation);
        // Mirroring x keeps the part of a rotation around x and reverses those around y and z. A
        // quarter turn around y, (0, 0.71, 0, 0.71), becomes (0, -0.71, 0, 0.71).
        made.Transform.LocalRotation = new Quaternion(placement.Rotation.X, -placement.Rotation.Y, -placement.Rotation.Z, placement.Rotation.W);
        made.Transform.LocalScale = placement.Scale;
        made.Transform.AttachInactive(parent.Transform);
        objects.Add(node, made);
        foreach (var child in node.VisualChildren) AddNode(child, made, objects);
    }

    private static void AddRenderer(Node node, SharpGLTF.Schema2.Mesh mesh, GameObject owner, Dictionary<Node, GameObject> objects, Source source)
    {
        // Links to the mesh that Pack adds under the same name, so nodes that share a mesh refer
        // to one asset.
        var shared = (Mesh?)source.LinkTo($"{source.Path}:{NameOf(mesh)}", typeof(Mesh));
        Renderer renderer;
        if (node.Skin is { } skin)
        {
            var skinned = owner.AddComponent<SkinnedMeshRenderer>();
            skinned.Mesh = shared;
            // Bones keep the order of the skin's joints, since the joint numbers in the vertices
            // and the bind poses both count by it. Each joint must have an entry in objects, or
            // the lookup throws.
            skinned.Bones = [.. skin.Joints.Select(joint => objects[joint].Transform)];
            renderer = skinned;
        }
        else
        {
            var plain = owner.AddComponent<MeshRenderer>();
            plain.Mesh = shared;
            renderer = plain;
        }

        // One material for each primitive, in the order in which ModelMesh.Read creates the
        // sub-meshes.
        renderer.SharedMaterials = [.. mesh.Primitives.Select(part => LinkToMaterial(part.Material, source))];
    }

    // ---- Looks -----------------------------------------------------------------------------------------------

    private static Material? LinkToMaterial(SharpGLTF.Schema2.Material? material, Source source)
    {
        // A primitive without a material gets the built-in one, so there is nothing to link to.
        if (material is null) return BuiltInMaterials.Lit;
        string path = source.FindQuietly($"./{NameOf(material)}.mat") ?? $"{source.Path}:{NameOf(material)}";
        return (Material?)source.LinkTo(path, typeof(Material));
    }

    private static Material ReadMaterial(SharpGLTF.Schema2.Material from, Source source)
    {
        // Starts from a copy of the built-in material; only the base colour and its texture are
        // taken from the model.
        var material = new Material(BuiltInMaterials.Lit);
        if (from.FindChannel("BaseColor") is not { } channel) return material;
        material.Color = ((Color)channel.Color).ToEncoded();
        if (channel.Texture?.PrimaryImage is { } image) material.MainTexture = (Texture2D?)source.LinkTo($"{source.Path}:{NameOf(image)}", typeof(Texture2D));
        return material;
    }

    /// <summary>
    /// Unnamed parts are called by type and index, such as "Mesh2", which stays the same between
    /// loads of an unchanged file.
    /// </summary>
    private static string NameOf(LogicalChildOfRoot part) => part.Name is { Length: > 0 } name ? name : $"{part.GetType().Name}{part.LogicalIndex}";

    private static Vector3 Mirror(Vector3 point) => new(-point.X, point.Y, point.Z);
}
