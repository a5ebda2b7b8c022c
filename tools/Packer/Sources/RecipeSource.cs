/*
 * Packs JSON files that describe an asset by a recipe, one asset for each file, stored under the
 * file's own name. Both kinds leave the work to Source.Make and add nothing when it returns null.
 */
using Engine.Graphics;

namespace Packer.Sources;

/// <summary>Meshes that a recipe generates: { "recipe": "Rock", "size": 2 }.</summary>
internal sealed class MeshSource : SourceKind, IMeshSource
{
    public override IReadOnlyList<string> Extensions => [".mesh"];

    public override IReadOnlyList<string> Kinds => ["mesh"];

    public override void Pack(Source source)
    {
        if (ReadMesh(source, source.Name) is { } mesh) source.Add(source.Name, mesh);
    }

    /// <summary>
    /// The name plays no part in the result, as the file describes a single mesh.
    /// </summary>
    public Mesh? ReadMesh(Source source, string name) => (Mesh?)source.Make(source.ReadJson(), typeof(Mesh));
}

/// <summary>Textures that a recipe generates.</summary>
internal sealed class TextureSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".texture"];

    public override IReadOnlyList<string> Kinds => ["texture"];

    public override void Pack(Source source)
    {
        if (source.Make(source.ReadJson(), typeof(Texture2D)) is { } texture) source.Add(source.Name, texture);
    }
}
