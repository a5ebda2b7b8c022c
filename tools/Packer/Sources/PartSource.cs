namespace Packer.Sources;

/// <summary>Files that are only included by others: shader includes and the buffers of models.</summary>
internal sealed class PartSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".glsl", ".bin"];

    public override IReadOnlyList<string> Kinds => [];

    public override void Pack(Source source)
    {
    }
}
