/*
 * Stores an animation clip field by field: length, wrap mode, channels, frames, travel and events.
 * Nothing in the data names the fields, so a change to the order or type of one in Encode needs
 * the same change in Decode, and existing bundles would no longer fit.
 */
using Engine.Animation;

namespace Engine.Assets.Kinds;

/// <summary>The asset type of animation clips.</summary>
internal sealed class ClipKind : AssetKind<AnimationClip>
{
    public override string Name => "clip";

    protected override AnimationClip Decode(AssetData data)
    {
        var from = data.Reader;
        float length = from.Read<float>();
        var wrap = (WrapMode)from.ReadByte();
        var channels = new ClipChannel[from.ReadLength()];
        // Arguments are evaluated from left to right, so their order here is the stored order:
        // path, kind, member.
        for (int i = 0; i < channels.Length; i++) channels[i] = new ClipChannel(from.ReadText(), (ChannelKind)from.ReadByte(), from.ReadText());
        // ReadBlock copies, so the clip doesn't hold on to the reader's memory.
        var frames = from.ReadBlock<Vector4>();
        var travel = from.ReadBlock<Vector3>();
        var events = new ClipEvent[from.ReadLength()];
        // An event written with a null text comes back with an empty one.
        for (int i = 0; i < events.Length; i++) events[i] = new ClipEvent(from.Read<float>(), from.ReadText(), from.ReadText(), from.Read<float>());
        return new AnimationClip(length, channels, frames) { Wrap = wrap, Travel = travel, Events = events };
    }

    protected override void Encode(AnimationClip clip, AssetWriter to)
    {
        to.Data.Write(clip.Length);
        to.Data.Write((byte)clip.Wrap);
        to.Data.WriteCount(clip.Channels.Count);
        foreach (var channel in clip.Channels)
        {
            to.Data.WriteText(channel.Path);
            to.Data.Write((byte)channel.Kind);
            to.Data.WriteText(channel.Member);
        }

        to.Data.WriteBlock(clip.Frames);
        to.Data.WriteBlock<Vector3>(clip.Travel);
        to.Data.WriteCount(clip.Events.Length);
        foreach (var happens in clip.Events)
        {
            to.Data.Write(happens.Time);
            to.Data.WriteText(happens.Method);
            // Null if the source file has no text for the event.
            to.Data.WriteText(happens.Text ?? "");
            to.Data.Write(happens.Number);
        }
    }
}
