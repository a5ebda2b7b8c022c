/*
 * Turns an animation file into an AnimationClip, by its recipe or from the keys in "parts". Read
 * fills a ClipDraft with the settings, then Build checks the tracks, makes a curve of each sound
 * one and passes it to a ClipBuilder with its channel. A faulty track is reported and left out, so
 * a returned clip doesn't mean that the file had no errors. Read is separate from Pack because
 * ControllerSource also needs clips, to look at their events.
 */
using System.Text.Json;
using Crafts.Movement;
using Engine.Animation;

namespace Packer.Sources;

/// <summary>Animation clips: keys for the position, rotation, scale and other values of each animated part; or a recipe that generates one.</summary>
internal sealed class ClipSource : SourceKind
{
    public override IReadOnlyList<string> Extensions => [".anim"];

    public override IReadOnlyList<string> Kinds => ["clip"];

    public override void Pack(Source source)
    {
        if (Read(source) is { } clip) source.Add(source.Name, clip);
    }

    /// <summary>Returns the clip that a file describes. Null when that fails, which is reported.</summary>
    public static AnimationClip? Read(Source source)
    {
        var json = source.ReadJson();
        if (json.TryGetProperty("recipe", out _)) return (AnimationClip?)source.Make(json, typeof(AnimationClip));
        var values = new SourceValues(source);
        var draft = new ClipDraft();
        // Settings that the file omits keep the initial values of ClipDraft. "parts" is no member
        // of it and is read by Build.
        foreach (var (member, value) in values.ReadMembers(json, typeof(ClipDraft), "parts")) member.SetValue(draft, value);
        if (json.TryGetProperty("parts", out var parts)) return Build(draft, parts, source);
        source.Report("it needs \"parts\" with keys.");
        return null;
    }

    private static AnimationClip Build(ClipDraft draft, JsonElement parts, Source source)
    {
        var tracks = new List<(ClipChannel Channel, float[][] Keys)>();
        foreach (var part in parts.EnumerateObject())
        {
            source.Enter(part.Name);
            foreach (var track in part.Value.EnumerateObject())
            {
                source.Enter(track.Name);
                // A refused track must still reach Leave below, so that each Enter stays paired;
                // don't skip ahead from here.
                if (new SourceValues(source).TryRead(track.Value, out float[][]? keys) && AreSound(keys!, source)) tracks.Add((ChannelOf(part.Name, track.Name), keys!));
                source.Leave();
            }

            source.Leave();
        }

        // The last key has the latest time of its track, since AreSound has checked the order.
        // Tracks that end at 0.5 and 2 give a length of 2; without any tracks it is 1.
        float length = draft.Length > 0 ? draft.Length : tracks.Select(static track => track.Keys[^1][0]).DefaultIfEmpty(1).Max();
        var clip = new ClipBuilder(length, draft.Wrap, draft.Rate);
        foreach (var (channel, keys) in tracks)
        {
            var curve = new KeyframeCurve([.. keys.Select(static key => (key[0], ValueOf(key)))]);
            // Rotation keys are angles, and only the curve's result becomes a quaternion. Keys of
            // 0 and 360 degrees thus remain different, though as quaternions they'd be the same
            // rotation.
            clip.Add(channel, channel.Kind == ChannelKind.Rotation ? time => Mathx.Euler(curve.At(time).AsVector3()).AsVector4() : curve.At);
        }

        foreach (var call in draft.Events) clip.Call(call);
        return clip.ToClip();
    }

    private static ClipChannel ChannelOf(string part, string track) => track switch
    {
        "position" => new ClipChannel(part, ChannelKind.Position),
        "rotation" => new ClipChannel(part, ChannelKind.Rotation),
        "scale" => new ClipChannel(part, ChannelKind.Scale),
        _ => new ClipChannel(part, ChannelKind.Value, track),
    };

    private static bool AreSound(float[][] keys, Source source)
    {
        // The lengths are checked first, so that key[0] exists when times are compared. Times must
        // rise strictly: [[0, 1], [0, 2]] is refused, while a single key passes because it has no
        // successor.
        bool sound = keys.Length > 0 && keys.All(static key => key is { Length: > 1 and < 6 }) && keys.Zip(keys.Skip(1), static (key, next) => key[0] < next[0]).All(static inOrder => inOrder);
        if (!sound) source.Report("it takes a list of keys in order of time, each a time and one to four numbers: [[0, 1], [0.5, 2]].");
        return sound;
    }

    /// <summary>
    /// Missing numbers become 0, and a single one isn't spread over the rest: [0.5, 2] gives (2, 0,
    /// 0, 0).
    /// </summary>
    private static Vector4 ValueOf(float[] key) => new(key[1], key.ElementAtOrDefault(2), key.ElementAtOrDefault(3), key.ElementAtOrDefault(4));
}

/// <summary>The settings of a clip besides its tracks.</summary>
[Record]
internal sealed class ClipDraft
{
    /// <summary>The duration in seconds; 0 for the time of the last key.</summary>
    public float Length;
    public WrapMode Wrap = WrapMode.Once;

    /// <summary>The frames per second with which the keys are sampled.</summary>
    public float Rate = 60;
    public List<ClipEvent> Events = [];
}
