namespace Packer.Sources;

/// <summary>A kind of source file that holds objects, which other files can take in.</summary>
internal interface ITreeSource
{
    StoredObject? ReadTree(Source source);
}
