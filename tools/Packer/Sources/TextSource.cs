namespace Packer.Sources;

/// <summary>Texts and other files that the game reads unchanged.</summary>
internal sealed class TextSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".txt", ".json", ".xml", ".csv", ".lua", ".bytes"];

    public override IReadOnlyList<string> Kinds => ["text"];

    public override void Pack(Source source) => source.Add(source.Name, new TextAsset(source.Read()));
}
