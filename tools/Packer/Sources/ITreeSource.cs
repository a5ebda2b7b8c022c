namespace Packer.Sources;

/// <summary>A kind of source file that contains a game object, which other files can include.</summary>
internal interface ITreeSource
{
    StoredObject? ReadTree(Source source);
}
