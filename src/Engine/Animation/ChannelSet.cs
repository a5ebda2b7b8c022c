namespace Engine.Animation;

/// <summary>The distinct channels (animated properties) of a set of animation clips, by index.</summary>
internal sealed class ChannelSet
{
    private readonly Dictionary<ClipChannel, int> places = [];
    private readonly List<ClipChannel> channels = [];

    public int Count => channels.Count;

    public ClipChannel this[int place] => channels[place];

    /// <summary>Adds the channels of a clip, and returns the index of each.</summary>
    public int[] Add(AnimationClip clip)
    {
        int[] found = new int[clip.Channels.Count];
        for (int i = 0; i < found.Length; i++)
        {
            if (places.TryGetValue(clip.Channels[i], out found[i])) continue;
            places.Add(clip.Channels[i], found[i] = channels.Count);
            channels.Add(clip.Channels[i]);
        }

        return found;
    }
}
