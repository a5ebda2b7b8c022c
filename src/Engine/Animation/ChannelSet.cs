namespace Engine.Animation;

/// <summary>All channels that a number of clips have between them, each once.</summary>
internal sealed class ChannelSet
{
    private readonly Dictionary<ClipChannel, int> places = [];
    private readonly List<ClipChannel> channels = [];

    public int Count => channels.Count;

    public ClipChannel this[int place] => channels[place];

    /// <summary>Takes in the channels of a clip, and tells where each of them is.</summary>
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
