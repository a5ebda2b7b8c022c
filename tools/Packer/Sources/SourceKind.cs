namespace Packer.Sources;

/// <summary>A kind of source file, with the code that packs it. Derived classes are found by reflection.</summary>
internal abstract class SourceKind
{
    /// <summary>The extensions of files of this kind, in lower case and with the dot.</summary>
    public abstract IReadOnlyList<string> Extensions { get; }

    /// <summary>The kinds of asset that a file of this kind can contain, the main one first.</summary>
    public abstract IReadOnlyList<string> Kinds { get; }

    /// <summary>Creates the assets of a source file and adds them to its bundle.</summary>
    public abstract void Pack(Source source);
}
