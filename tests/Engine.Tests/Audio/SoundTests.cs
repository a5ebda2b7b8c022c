/*
 * Tests sound events, buses, voices and clips without a sound device. Time passes only through
 * GameLoop.RunFrame, mostly by way of Run, and samples are taken by calling Mixer.Effects.Mix or
 * Voice.AddTo directly. The buffers interleave left and right, so the last value is on the right
 * and the one before it on the left. The sound bank, the mixer and the buses are global: each test
 * adds and removes the bank, and a test that listens to the mix sets Mixer.IsHeard, stops its
 * sounds and resets the flag at the end.
 */
using System.Runtime.CompilerServices;
using Engine.Assets.Kinds;
using Engine.Audio;
using Engine.Rendering;

namespace Engine.Tests.Audio;

public sealed class SoundTests : IDisposable
{
    /// <summary>
    /// The clip of a step depends on the parameter Surface: 0 chooses the tone of one second, and 1
    /// to 2 the tone of three seconds. The lengths let a test tell from the playing time which one
    /// was chosen. The wind has no fade-out, so it stops without passing through a fade.
    /// </summary>
    private readonly SoundBank bank = new()
    {
        Events =
        [
            new()
            {
                Path = "event:/Step", Is3D = true, Bus = "bus:/Fx/Steps", FadeOut = 0.5f,
                Choices = [new() { By = "Surface", From = 0, To = 0, Clips = [Tone(1)] }, new() { By = "Surface", From = 1, To = 2, Clips = [Tone(3)] }],
                Parameters = [new() { Name = "Surface" }],
            },
            new() { Path = "event:/Wind", Loops = true, FadeOut = 0, Choices = [new() { Clips = [Tone(1)] }] },
        ],
    };

    /// <summary>Closes the sound device: on its own thread, it would take samples between those of the test.</summary>
    static SoundTests()
    {
        Mixer.Start();
        Mixer.Stop();
    }

    public SoundTests() => Sounds.Add(bank);

    public void Dispose()
    {
        Sounds.Remove(bank);
        Scenes.DestroyAll();
    }

    [Fact]
    public void A_missing_sound_event_of_a_source_is_logged_once()
    {
        var told = new List<string>();
        void Hear(LogEntry entry) => told.Add(entry.Message);
        var brook = new GameObject("Brook");
        // The event name lacks a letter on purpose, so the lookup fails. A hundred frames then
        // show that the message is not repeated in each of them.
        brook.AddComponent<SoundSource>().Event = "event:/Brok";
        Log.Written += Hear;
        Run(100);
        // The log event is static and would go on calling the handler during later tests.
        Log.Written -= Hear;
        Assert.Contains("Brook", Assert.Single(told));
    }

    [Fact]
    public void Sounds_start_play_fade_out_and_stop_without_a_sound_device()
    {
        // The bank spells it "event:/Step", so event paths are found regardless of case.
        var step = Sounds.Create("event:/step");
        Assert.Equal(SoundState.Stopped, step.State);
        step.Start();
        Assert.Equal(SoundState.Starting, step.State);
        // After 0.9 seconds the tone of one second still plays; two frames later, at 1.1 seconds,
        // it has ended by itself.
        Run(9);
        Assert.Equal(SoundState.Playing, step.State);
        Run(2);
        Assert.Equal(SoundState.Stopped, step.State);

        // A restart within the same frame must begin a full new run: the tone still plays after
        // 0.8 seconds and has ended after 1.1.
        step.Start();
        step.Stop(fadesOut: false);
        step.Start();
        Run(8);
        Assert.Equal(SoundState.Playing, step.State);
        Run(3);

        // Surface 2 selects the tone of three seconds, so the sound is still playing after 2
        // seconds, when Stop is called. The fade lasts 0.5 seconds: the state is Stopping after
        // 0.1 seconds and Stopped after 0.6.
        step.SetParameter("Surface", 2);
        step.Start();
        Run(20);
        step.Stop();
        Run(1);
        Assert.Equal(SoundState.Stopping, step.State);
        Run(5);
        Assert.Equal(SoundState.Stopped, step.State);
        step.Release();
        // A released sound ignores Start and throws nothing.
        step.Start();
        Assert.Equal(SoundState.Stopped, step.State);
        Assert.Throws<SoundMissingException>(static () => Sounds.Create("event:/Nothing"));
    }

    [Fact]
    public void An_attached_looping_sound_moves_with_its_object_and_stops_when_that_is_destroyed()
    {
        var tree = new GameObject("Tree");
        var wind = Sounds.Create("event:/Wind");
        wind.AttachTo(tree.Transform);
        wind.Start();
        tree.Transform.Position = new Vector3(5, 0, 0);
        // 2.5 seconds are more than two lengths of the clip, so the sound can be playing only
        // because it loops.
        Run(25);
        Assert.Equal((SoundState.Playing, tree.Transform.Position), (wind.State, wind.Position));
        EngineObject.DestroyNow(tree);
        Run(1);
        Assert.Equal(SoundState.Stopped, wind.State);
    }

    [Fact]
    public void Sounds_fade_with_distance_and_pan_to_their_side()
    {
        // At distance 1, within the near limit of 2, the volume is full, and a source straight
        // along the right axis has side 1. At 12 the sound is weaker but audible, and at 21, past
        // the far limit of 20, it is silent.
        Assert.Equal((1, 1), Hear(1, 0));
        var (near, side) = Hear(-5, 0);
        Assert.True(side < 0 && near > Hear(0, 12).Volume && Hear(0, 12).Volume > 0 && Hear(0, 21).Volume == 0);

        static (float Volume, float Side) Hear(float x, float z) =>
            (SoundPropagation.GetVolume(new Vector3(x, 0, z), Vector3.Zero, Vector3.UnitX, 2, 20, out float side), side);
    }

    [Fact]
    public void A_sound_on_the_right_of_the_image_is_heard_on_the_right_by_a_listener_who_faces_the_camera()
    {
        Mixer.IsHeard = true;
        float[] stretch = new float[960];
        new GameObject("Camera") { Tag = Camera.MainTag }.AddComponent<Camera>();
        var hero = new GameObject("Hero");
        hero.AddComponent<SoundListener>();
        hero.Transform.Position = new Vector3(0, 0, 5);
        // The half turn makes the hero's own right point along negative X, while the brook lies at
        // positive X from him. The sound is on the right only if the panning follows the camera
        // instead of the listener.
        hero.Transform.EulerAngles = new Vector3(0, 180, 0);
        var brook = Sounds.Create(new SoundEvent { Is3D = true, Volume = 0.4f, Choices = [new() { Clips = [Tone(1)] }] });
        brook.Position = new Vector3(1, 0, 5);
        brook.Start();
        GameLoop.RunFrame(0.1);
        Mixer.Effects.Mix(stretch);
        // Read at the end of the buffer, because a change of volume is spread over one buffer.
        Assert.True(stretch[^1] > 0.1f && stretch[^2] < 0.01f, $"left {stretch[^2]}, right {stretch[^1]}");
        brook.Stop(fadesOut: false);
        Mixer.IsHeard = false;
    }

    [Fact]
    public void Audio_buses_inherit_volume_and_mute_from_their_parents()
    {
        var steps = Sounds.GetBus("bus:/Fx/Steps");
        Sounds.GetBus("bus:/Fx").Volume = 0.5f;
        Assert.Equal(0.5f, steps.Gain);
        Sounds.GetBus("bus:/").IsMuted = true;
        Assert.Equal(0, steps.Gain);
        Sounds.GetBus("bus:/").IsMuted = false;
        // A volume above 1 does not amplify: the gain ends at 1.
        Sounds.GetBus("bus:/Fx").Volume = 80;
        Assert.Equal(1, steps.Gain);
    }

    [Fact]
    public void A_sound_lowers_the_volume_of_other_buses_only_while_it_plays()
    {
        // The tone of nine seconds outlasts all the frames run here, so only Pause and Stop can
        // end its effect on the crowd bus.
        var speech = Sounds.Create(new SoundEvent { Choices = [new() { Clips = [Tone(9)] }], Levels = [new() { Bus = "bus:/Crowd", Volume = 0.4f }] });
        speech.Start();
        AssertGain(0.4f);
        speech.Pause();
        AssertGain(1);
        speech.Resume();
        AssertGain(0.4f);
        speech.Stop(fadesOut: false);

        static void AssertGain(float gain)
        {
            // The gain of a bus follows the sounds in the frame loop, so it is read only after
            // frames have run.
            Run(2);
            Assert.Equal(gain, Sounds.GetBus("bus:/Crowd").Gain, 1e-4f);
        }
    }

    [Fact]
    public void A_mixer_voice_applies_panning_and_is_reusable_only_after_its_release()
    {
        var voice = new Voice();
        // The clip lasts 10 milliseconds, or 240 pairs of values at 24000 per second, and the
        // buffer holds 500 pairs, so its end must be silent. The tone of 0.5 at volume 0.5 gives
        // 0.25 on the right.
        voice.Begin(Tone(0.01f), 0, repeats: false);
        voice.Set(0.5f, 1, 1);
        float[] stretch = new float[1000];
        voice.AddTo(stretch, 24000);
        Assert.True(MathF.Abs(stretch[0]) < 1e-3f && MathF.Abs(stretch[1] - 0.25f) < 1e-2f, "A full tone at half strength, on the right only.");
        Assert.Equal(0, stretch[^1]);

        // The clip has ended, but the sound still refers to the voice: it must not be reused until the sound releases it.
        Assert.False(voice.IsFree);
        voice.Release();
        voice.AddTo(stretch, 24000);
        Assert.True(voice.IsFree);
    }

    /// <summary>In a long frame, the time before a sound's start must not shorten the sound.</summary>
    [Fact]
    public void Sounds_start_at_their_first_sample_and_are_heard_at_the_main_camera_if_there_is_no_listener()
    {
        Mixer.IsHeard = true;
        float[] stretch = new float[960];
        // Only the first sample is not silent. If the 0.3 seconds of the frame were taken off the
        // beginning of the clip, nothing would be heard.
        var knock = Sounds.Create(new SoundEvent { Volume = 0.4f, Choices = [new() { Clips = [new AudioClip([30000, .. new short[12000]], 12000)] }] });
        knock.Start();
        GameLoop.RunFrame(0.3);
        Mixer.Effects.Mix(stretch);
        Assert.True(stretch[0] > 0.2f, "The knock is its first value.");
        knock.Stop(fadesOut: false);

        var brook = Sounds.Create(new SoundEvent { Is3D = true, Loops = true, Far = 30, Volume = 0.8f, Choices = [new() { Clips = [Tone(1)] }] });
        brook.Start();
        // Without a listener or a main camera, a 3D sound has no place to be heard from and is
        // silent.
        AssertStrength(0);
        var camera = new GameObject("Camera") { Tag = Camera.MainTag };
        camera.AddComponent<Camera>();
        // The camera stands at the sound, so distance takes nothing away: volume 0.8 times tone
        // 0.5, divided by the square root of 2 for a centred sound, is 0.28. At 100 the camera is
        // beyond Far, which is 30.
        AssertStrength(0.28f);
        camera.Transform.Position = new Vector3(100, 0, 0);
        AssertStrength(0);
        brook.Stop(fadesOut: false);
        Mixer.IsHeard = false;

        void AssertStrength(float strength)
        {
            // The previous volume fades out within one buffer.
            for (int i = 0; i < 2; i++)
            {
                GameLoop.RunFrame(0.1);
                Mixer.Effects.Mix(stretch);
            }

            Assert.Equal(strength, stretch[^1], 0.01f);
        }
    }

    [Fact]
    public void The_pause_between_repetitions_of_a_sound_does_not_depend_on_its_pitch()
    {
        Mixer.IsHeard = true;
        float[] stretch = new float[960];
        // At pitch 2 the tone of one second lasts 0.5, and the pause of one second keeps its
        // length.
        var chime = Sounds.Create(new SoundEvent { Loops = true, Pause = Vector2.One, Pitch = new Vector2(2), Choices = [new() { Clips = [Tone(1)] }] });
        chime.Start();
        // The clip ends after 0.5 seconds, and the pause after 1.5.
        Assert.Equal((true, false, true), (IsHeardAfter(3), IsHeardAfter(10), IsHeardAfter(5)));
        chime.Stop(fadesOut: false);
        Mixer.IsHeard = false;

        bool IsHeardAfter(int frames)
        {
            Run(frames);
            // The previous volume fades out within one buffer.
            for (int i = 0; i < 2; i++) Mixer.Effects.Mix(stretch);
            return stretch[^1] > 0.1f;
        }
    }

    /// <summary>
    /// One sound gives 0.5 times 0.5, divided by the square root of 2, which is 0.18 and passes
    /// unchanged. Four would add up to 0.71, which the compressor brings down to 0.39.
    /// </summary>
    [Theory]
    [InlineData(1, 0.18f)]
    [InlineData(4, 0.39f)]
    public void The_mixer_compresses_several_loud_sounds(int count, float strength)
    {
        Mixer.IsHeard = true;
        float[] stretch = new float[960];
        var blows = Enumerable.Range(0, count).Select(static _ => Sounds.Create(new SoundEvent { Volume = 0.5f, Choices = [new() { Clips = [Tone(1)] }] })).ToArray();
        foreach (var blow in blows) blow.Start();
        GameLoop.RunFrame(0.02);
        Mixer.Effects.Mix(stretch);
        Assert.Equal(strength, stretch[^1], 0.01f);
        // Stopped before the mixing below, so that the compressor gets silence and does not weaken
        // the sounds of later tests.
        foreach (var blow in blows) blow.Stop(fadesOut: false);
        // Until the compressor has released.
        for (int i = 0; i < 60; i++) Mixer.Effects.Mix(stretch);
        Mixer.IsHeard = false;
    }

    /// <summary>The volume of the file rises from 0 to 1 in 24 seconds, so that each sample tells its time.</summary>
    [Fact]
    public void A_streamed_clip_plays_at_any_position_and_loops()
    {
        var piece = SoundKind.ReadVorbis(File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "Audio/rising.ogg")));
        // Decoded as a whole, 24 seconds of 16-bit samples would take 384,000 bytes even at 8000
        // per second, so the low estimate shows that the clip stays compressed.
        Assert.Equal((24f, true), (MathF.Round(piece.Length), piece.MemoryEstimate < 100_000));
        var voice = new Voice();
        voice.Begin(piece, 5.9, repeats: true);
        voice.Set(1, 0, 1);
        float[] second = new float[48000 * 2];
        // Each call of Hear goes on where the last one ended. From 5.9 the first second ends at
        // 6.9 and the next at 7.9, and as the volume rises, the loudest sample tells the end of
        // each second.
        foreach (float expected in (float[])[6.4f, 7.4f]) AssertStrength(expected, Hear());

        // Past its end, the clip continues from the beginning.
        voice.Begin(piece, 23.5, repeats: true);
        voice.Set(1, 0, 1);
        // This second still contains the loud end of the file, so its result is not used. The next
        // one runs from about 0.5 to 1.5 after the restart.
        Hear();
        AssertStrength(1, Hear());

        float Hear()
        {
            // AddTo adds to what the buffer holds, so old values must go first. The second is then
            // taken in 50 pieces of 20 milliseconds, so decoding has to continue across calls.
            Array.Clear(second);
            for (int from = 0; from < second.Length; from += 1920) voice.AddTo(second.AsSpan(from, 1920), 48000);
            return second.Max();
        }

        // Turns a strength back into a time: the square root of 2 undoes the centre panning, and
        // 24 is the length of the rise in seconds.
        static void AssertStrength(float seconds, float strength) => Assert.InRange(strength * MathF.Sqrt(2) * 24, seconds - 0.2f, seconds + 0.9f);
    }

    /// <summary>Decoding runs on the mixer's thread, where an exception would end the program.</summary>
    [Fact]
    public void A_streamed_clip_is_silent_after_damaged_data_and_throws_no_exception()
    {
        byte[] file = File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "Audio/rising.ogg"));
        // The damage is in the middle of the file, so playback from second 5 begins with intact
        // data.
        file.AsSpan(file.Length / 2, 1000).Clear();
        var voice = new Voice();
        voice.Begin(SoundKind.ReadVorbis(file), 5, repeats: true);
        voice.Set(1, 0, 1);
        float[] second = new float[48000 * 2];
        voice.AddTo(second, 48000);
        Assert.True(second.Max() > 0.1f);
        // Thirty more seconds exceed the length of the clip. As each pass clears the buffer, the
        // last check sees only the final second: the clip stays silent and does not start over,
        // although it repeats.
        for (int i = 0; i < 30; i++)
        {
            Array.Clear(second);
            voice.AddTo(second, 48000);
        }

        Assert.Equal(0, second.Max());
    }

    [Fact]
    public void The_memory_in_use_by_audio_clips_excludes_garbage_collected_ones()
    {
        long before = AudioClip.MemoryInUse;
        Create();
        GC.Collect();
        GC.WaitForPendingFinalizers();
        // Not compared for equality, because the collection may also remove clips that other tests
        // left behind.
        Assert.InRange(AudioClip.MemoryInUse, 0, before);

        // Must not be inlined: the clip could then still be referenced from the frame of the test
        // and survive the collection.
        [MethodImpl(MethodImplOptions.NoInlining)]
        static void Create() => Assert.True(new AudioClip(new short[1000], 8000).Length > 0);
    }

    [Fact]
    public void A_clip_is_unchanged_after_writing_and_reading_a_WAV_file()
    {
        var clip = new AudioClip([1, -2, 3, -4], 8000, isStereo: true);
        var read = WaveFile.Read(WaveFile.Write(clip));
        Assert.Equal(clip.Samples, read.Samples);
        Assert.Equal((8000, true), (read.Rate, read.IsStereo));
        Assert.Throws<InvalidDataException>(static () => WaveFile.Read(new byte[100]));
    }

    /// <summary>Creates a clip with a constant value of half the maximum.</summary>
    private static AudioClip Tone(float seconds)
    {
        short[] samples = new short[(int)(seconds * 12000)];
        Array.Fill(samples, (short)16384);
        return new AudioClip(samples, 12000);
    }

    /// <summary>
    /// Each frame lasts 0.1 seconds, so the frame counts in the tests are tenths of a second.
    /// </summary>
    private static void Run(int frames)
    {
        for (; frames > 0; frames--) GameLoop.RunFrame(0.1);
    }
}
