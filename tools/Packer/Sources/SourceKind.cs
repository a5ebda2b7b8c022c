namespace Packer.Sources;

/// <summary>A kind of source file, and how its assets are made. Classes that derive from this are found by themselves.</summary>
internal abstract class SourceKind
{
    /// <summary>In lower case, with the dot.</summary>
    public abstract IReadOnlyList<string> Extensions { get; }

    /// <summary>The kinds of asset that such a file gives, the main one first.</summary>
    public abstract IReadOnlyList<string> Kinds { get; }

    /// <summary>Adds the file's assets to the source.</summary>
    public abstract void Pack(Source source);
}
