/*
 * Packs a sound by the extension of its file: Vorbis data is checked and stored without
 * conversion, WAV data is read into a clip, and a recipe is made into one. A Vorbis file that
 * fails the check is reported and adds no asset.
 */
using Engine.Assets.Kinds;
using Engine.Audio;

namespace Packer.Sources;

/// <summary>Sounds: Vorbis files, which are kept as they are, WAV files, and recipes.</summary>
internal sealed class SoundSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".ogg", ".wav", ".sound"];

    public override IReadOnlyList<string> Kinds => ["sound"];

    public override void Pack(Source source)
    {
        switch (Path.GetExtension(source.Path).ToLowerInvariant())
        {
            case ".ogg":
                byte[] file = source.Read();
                if (!IsVorbis(file))
                {
                    source.Report("it is no Vorbis file, or damaged.");
                    break;
                }

                var asset = new AssetWriter();
                SoundKind.WriteVorbis(file, asset);
                source.Add(source.Name, "sound", asset);
                break;
            case ".wav":
                source.Add(source.Name, WaveFile.Read(source.Read()));
                break;
            // Only ".sound" gets here, as Extensions lists no other.
            default:
                if (source.Make(source.ReadJson(), typeof(AudioClip)) is { } made) source.Add(source.Name, made);
                break;
        }
    }

    /// <summary>
    /// Tests the file by parsing it and dropping the result. Only an ArgumentException counts as a
    /// failed test; other exceptions reach the caller.
    /// </summary>
    private static bool IsVorbis(byte[] file)
    {
        try
        {
            SoundKind.ReadVorbis(file);
            return true;
        }
        catch (ArgumentException)
        {
            return false;
        }
    }
}
