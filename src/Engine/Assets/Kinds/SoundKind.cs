using Engine.Audio;
using NVorbis;

namespace Engine.Assets.Kinds;

/// <summary>
/// The asset type of sounds, stored as samples or Vorbis files. Vorbis files of up to 20 seconds are decoded when they are loaded,
/// longer ones while they play.
/// </summary>
internal sealed class SoundKind : AssetKind<AudioClip>
{
    private const byte Samples = 0, Vorbis = 1;

    private static readonly TimeSpan longest = TimeSpan.FromSeconds(20);

    public override string Name => "sound";

    protected override AudioClip Decode(AssetData data)
    {
        if (data.Reader.ReadByte() == Vorbis) return ReadVorbis(data.Reader.ReadBytes().ToArray());
        return new AudioClip(data.Reader.ReadBlock<short>(), data.Reader.Read<int>(), data.Reader.ReadBool());
    }

    protected override void Encode(AudioClip clip, AssetWriter to)
    {
        to.Data.Write(Samples);
        to.Data.WriteBlock<short>(clip.Samples);
        to.Data.Write(clip.Rate);
        to.Data.Write(clip.IsStereo);
    }

    /// <summary>Writes the data of a sound asset from a Vorbis file, without decoding it.</summary>
    public static void WriteVorbis(byte[] file, AssetWriter to)
    {
        to.Data.Write(Vorbis);
        to.Data.WriteBytes(file);
    }

    public static AudioClip ReadVorbis(byte[] file)
    {
        using var reader = new VorbisReader(new MemoryStream(file));
        int channels = reader.Channels;
        if (channels > 2) throw new InvalidDataException($"a sound has one or two channels, not {channels}.");
        if (reader.TotalTime > longest) return new AudioClip(file, (int)reader.TotalSamples, reader.SampleRate, channels == 2);
        short[] samples = new short[reader.TotalSamples * channels];
        float[] stretch = new float[4096 * channels];
        for (int done = 0; reader.ReadSamples(stretch, 0, stretch.Length) is > 0 and var read; done += read)
            for (int i = 0; i < read && done + i < samples.Length; i++) samples[done + i] = ClipStream.ToSample(stretch[i]);
        return new AudioClip(samples, reader.SampleRate, channels == 2);
    }
}
