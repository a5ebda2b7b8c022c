/*
 * Checks the simpler player that runs named clips one after another on a single object, without
 * states or a controller. Each test adds clips to one player, steps the game loop by 0.1 s per
 * frame and reads the object's position or the members of a component. Turn supplies clips that
 * move evenly along X, so the position shows how much of a clip has been played.
 */
using Engine.Animation;

namespace Engine.Tests.Animation;

public sealed class ClipPlayerTests : IDisposable
{
    private readonly ClipPlayer player = new GameObject("Door").AddComponent<ClipPlayer>();

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void Clips_play_by_name_and_can_be_queued()
    {
        player.AddClip(Turn(1, 1), "open");
        player.AddClip(Turn(1, 3), "shake").Speed = 2;
        Assert.False(player.Play("slam"));
        Assert.True(player.Play("open"));
        player.Queue("shake");

        // The first clip lasts 1 s and the second 0.5 s because of its doubled speed. After 1.1 s
        // "shake" has taken over, and after 1.7 s both are over and the last position, 3, is kept.
        Run(5);
        Assert.Equal(0.5f, player.Transform.LocalPosition.X, 1e-4f);
        Run(6);
        Assert.Equal("shake", player.Current!.Name);
        Run(6);
        Assert.Equal((false, 3), (player.IsPlaying, player.Transform.LocalPosition.X));

        player.Play("open");
        player.Current!.Time = 0.25f;
        // Setting the time alone doesn't move the object here; Sample applies the pose without
        // waiting for a frame.
        player.Sample();
        Assert.Equal(0.25f, player.Transform.LocalPosition.X, 1e-4f);
    }

    [Fact]
    public void Removed_clips_stop_and_leave_the_queue()
    {
        player.AddClip(Turn(1, 1), "open");
        player.AddClip(Turn(1, 3), "shake");
        player.Play("open");
        player.RemoveClip("open");
        Assert.False(player.IsPlaying);

        player.AddClip(Turn(1, 1), "open");
        player.Play("open");
        player.Queue("shake");
        player.RemoveClip("shake");
        // 1.1 s outlast "open", and as its successor was removed from the queue, nothing follows.
        Run(11);
        Assert.False(player.IsPlaying);
        player.Play("open");
        player.Clips = [];
        Assert.False(player.IsPlaying);
    }

    /// <summary>
    /// The five values form one sample for five channels. The colour arrives with alpha 1, and the
    /// later channel for A alone replaces that with 0.25. The number 0 turns Enabled off.
    /// </summary>
    [Fact]
    public void Clips_animate_nested_members_of_components()
    {
        var weather = player.GameObject.AddComponent<Weather>();
        player.AddClip(new AnimationClip(1,
        [
            new("", ChannelKind.Value, "Weather.Fog.Density"), new("", ChannelKind.Value, "Weather.Fog.Color"), new("", ChannelKind.Value, "Weather.Fog.Color.A"),
            new("", ChannelKind.Value, "Weather.Enabled"), new("", ChannelKind.Value, "Weather.Secret"),
        ],
        [new(2, 0, 0, 0), new(1, 0.5f, 0, 1), new(0.25f, 0, 0, 0), new(0, 0, 0, 0), new(1, 0, 0, 0)]), "fog");
        player.Play("fog");
        Run(1);
        Assert.Equal((2, new Color(1, 0.5f, 0, 0.25f), false, 0), (weather.Fog.Density, weather.Fog.Color, weather.Enabled, weather.Secret));
    }

    /// <summary>
    /// One channel with two samples, so X runs from 0 to the given way over the clip's length.
    /// </summary>
    private static AnimationClip Turn(float length, float way) =>
        new(length, [new("", ChannelKind.Position)], [default, new(way, 0, 0, 0)]);

    private static void Run(int frames)
    {
        for (; frames > 0; frames--) GameLoop.RunFrame(0.1);
    }

    private sealed class Weather : Behaviour
    {
        public FogValues Fog = new();

        /// <summary>
        /// A property of a component isn't animated here and stays 0, unlike the properties of the
        /// FogValues record.
        /// </summary>
        public float Secret { get; set; }
    }

    [Record]
    private sealed class FogValues
    {
        public int Density { get; set; }
        public Color Color { get; set; }
    }
}
