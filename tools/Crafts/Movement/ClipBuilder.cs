using Engine.Animation;

namespace Crafts.Movement;

/// <summary>Builds animation clips from functions of time, which it samples at a fixed rate.</summary>
/// <param name="length">The length of the clip, in seconds.</param>
/// <param name="rate">The number of samples per second.</param>
public sealed class ClipBuilder(float length, WrapMode wrap = WrapMode.Once, float rate = 30)
{
    private readonly List<ClipChannel> channels = [];
    private readonly List<Func<float, Vector4>> values = [];
    private readonly List<ClipEvent> events = [];
    private Func<float, Vector3>? travel;

    /// <summary>Adds a track: a function that returns the value of a channel for the seconds since the start.</summary>
    public ClipBuilder Add(ClipChannel channel, Func<float, Vector4> value)
    {
        channels.Add(channel);
        values.Add(value);
        return this;
    }

    /// <summary>Sets the root motion. The function returns the offset from the start for a time in seconds.</summary>
    public ClipBuilder Travel(Func<float, Vector3> way)
    {
        travel = way;
        return this;
    }

    public ClipBuilder Call(ClipEvent call)
    {
        events.Add(call);
        return this;
    }

    public AnimationClip ToClip(string name = "")
    {
        int frameCount = Math.Max((int)MathF.Round(length * rate), 1) + 1;
        var frames = new Vector4[frameCount * channels.Count];
        for (int frame = 0; frame < frameCount; frame++)
            for (int i = 0; i < channels.Count; i++) frames[(frame * channels.Count) + i] = values[i](length * frame / (frameCount - 1));
        return new AnimationClip(length, [.. channels], frames)
        {
            Name = name,
            Wrap = wrap,
            Events = [.. events.OrderBy(static call => call.Time)],
            Travel = travel is null ? [] : [.. Enumerable.Range(0, frameCount).Select(frame => travel(length * frame / (frameCount - 1)))],
        };
    }
}
