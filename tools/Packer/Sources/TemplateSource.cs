/*
 * Reads a prefab's JSON into a single object tree, which Pack writes as an asset and TreeSource
 * fetches through ReadTree when another object nests this template.
 */
namespace Packer.Sources;

/// <summary>Templates (prefabs): one game object with its components and children.</summary>
internal sealed class TemplateSource : SourceKind, ITreeSource
{
    public override IReadOnlyList<string> Extensions => [".prefab"];

    public override IReadOnlyList<string> Kinds => ["template"];

    /// <summary>
    /// Each call needs its own TreeSource, because that collects roots and unread values in its
    /// fields.
    /// </summary>
    public StoredObject ReadTree(Source source) => new TreeSource(source).ReadTemplate(source.ReadJson());

    public override void Pack(Source source)
    {
        var asset = new AssetWriter();
        TreeWriter.Write([ReadTree(source)], asset);
        source.Add(source.Name, "template", asset);
    }
}
