/*
 * Tests of what PlayerAudioView and CombatEntity make audible, run on simulated time with a sound
 * bank of four one-second events. The constructor registers the bank with the static Sounds and
 * Dispose takes it out again, so the events exist only during a test. A test requests sounds
 * through the view, advances the game loop with Run and then compares the names from Playing,
 * which leaves out sounds that are already fading.
 */
using Engine.Audio;
using KX.Entites;
using KX.Game;

namespace Client.Tests.Characters;

public sealed class AudioTests : IDisposable
{
    /// <summary>
    /// 8000 samples at 8000 per second last exactly one second, which the waiting times below rely
    /// on.
    /// </summary>
    private static readonly AudioClip second = new(new short[8000], 8000);

    private readonly SoundBank bank = new()
    {
        Events = [.. new[] { "Hum", "Song", "Cry", "Drums" }.Select(static name => new SoundEvent { Path = name, FadeOut = 0.5f, Loops = name == "Hum", Choices = [new() { Clips = [second] }] })],
    };

    private readonly PlayerAudioView view = new GameObject("somebody").AddComponent<PlayerAudioView>();

    public AudioTests() => Sounds.Add(bank);

    public void Dispose()
    {
        Scenes.DestroyAll();
        Sounds.Remove(bank);
    }

    [Fact]
    public void A_repeated_sound_pauses_between_repetitions_and_keeps_its_id_when_requested_again()
    {
        int song = PlayAt("Song", loop: true, pause: 3);
        Assert.Equal((1, 1), (song, PlayAt("Song", loop: true, pause: 2)));
        Assert.Equal(2, PlayAt("Song"));
        // 0 is neither the id of a sound nor that of a trigger.
        view.StopAudio(0);
        Assert.Equal(["Song", "Song"], Playing);
        Run(1.5);
        // Both sounds have ended after their one second. The repeated one is still silent at about
        // 2.7 seconds and is heard again at about 3.3.
        Assert.Equal([], Playing);
        Run(1.2);
        Assert.Equal([], Playing);
        Run(0.6);
        Assert.Equal(["Song"], Playing);
        view.StopAudio(song);
        Run(4);
        Assert.Equal([], Playing);
    }

    [Fact]
    public void An_exclusive_sound_stops_the_others_and_only_looping_ones_resume_after_it()
    {
        Hum();
        PlayAt("Cry");
        PlayAt("Drums", trigger: 7, type: 2);
        // Requested while the exclusive sound plays, Hum is not heard now but has to wait for its
        // end.
        Hum();
        Run(0.1);
        Assert.Equal(["Drums"], Playing);
        // 7 is the trigger given above, not an id returned by PlayAt. The 0.7 seconds that follow
        // outlast the fade of 0.5.
        view.StopAudio(7);
        Run(0.7);
        Assert.Equal(["Hum"], Playing);
        PlayAt("Drums", type: 2);
        // This must also drop the waiting Hum, or it would resume once Drums is gone.
        view.StopAllMusic();
        Run(0.7);
        Assert.Equal([], Playing);

        void Hum() => view.PlayAudioBind("Hum", view.Transform, null, loop: true, soundtype: 1);
    }

    [Fact]
    public void A_flight_sound_that_is_set_after_a_flight_plays_in_the_next_one_and_fades_out()
    {
        var flyer = view.GameObject.AddComponent<CombatEntity>();
        (flyer.audioView, flyer.positionAgent) = (view, view.Transform);
        // A flight without a sound set must neither fail nor prevent the next one from being
        // heard.
        flyer.PlayFlySound();
        flyer.StopFlySound();
        flyer.SetFlySound("Hum", "Cry");
        flyer.PlayFlySound();
        Run(0.1);
        Assert.Equal(["Hum"], Playing);
        flyer.StopFlySound();
        // 0.2 seconds are less than the fade of 0.5, so the sound is still listed, as Stopping.
        Run(0.2);
        Assert.Equal(SoundState.Stopping, Assert.Single(Sounds.Playing).State);
    }

    [Fact]
    public void Disabling_an_audio_view_stops_looping_sounds_and_lets_others_play_to_their_end()
    {
        PlayAt("Hum");
        PlayAt("Cry");
        view.IsPlayUpLevel("Song", view.Transform);
        view.Enabled = false;
        Run(0.6);
        Assert.Equal(["Cry", "Song"], Playing);
    }

    [Fact]
    public void Background_music_repeats_unless_there_is_a_callback_for_its_end()
    {
        view.PlayBGMusic("Song", null);
        Run(1.5);
        Assert.True(view.isBGMPlaying);
        int ends = 0;
        // Set during the second repetition, the callback makes that one the last.
        view.actionBGMStopped = () => ends++;
        Run(3);
        Assert.Equal((false, 1), (view.isBGMPlaying, ends));
    }

    private static IEnumerable<string> Playing => Sounds.Playing.Where(static sound => sound.State != SoundState.Stopping).Select(static sound => sound.Event.Path);

    private int PlayAt(string sound, bool loop = false, int pause = 0, int trigger = 0, int type = 0) => view.PlayAudioAt(sound, 0, 0, 0, null, loop, pause, trigger, type);

    private static void Run(double seconds)
    {
        // Subtracting 0.1 repeatedly is inexact, so a span may take one frame more than expected;
        // keep checks away from exact limits.
        for (; seconds > 0; seconds -= 0.1) GameLoop.RunFrame(0.1);
    }
}
