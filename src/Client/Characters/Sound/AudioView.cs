using Engine.Audio;
using KX.Core;
using KX.Utility;
using Scripting;

namespace KX.Game;

/// <summary>The sounds that one entity makes.</summary>
public class AudioView : View
{
    private readonly List<AudioData> audios = [], audioInjured = [];

    /// <summary>Looping sounds stopped by an exclusive sound. They start again when it is over, or already at the next PlayAudioAt.</summary>
    private readonly List<AudioData> audiosTaven = [];

    /// <summary>The last footstep of each foot, since one may still be audible when the next one starts.</summary>
    private readonly Sound?[] steps = new Sound?[2];

    private AudioData? walk, levelUp;
    private int audioCount;
    private int audiotriggerId;

    protected override void OnFrame()
    {
        Update(audios);
        Update(audioInjured);
        if (walk?.Update(Time.DeltaTime) == false) walk = null;
        if (audiosTaven.Count > 0 && !audios.Exists(static one => one.isTavern)) RestoreOthers();
    }

    protected override void OnDisable()
    {
        foreach (var one in (ReadOnlySpan<AudioData?>)[.. audios, .. audioInjured, walk, levelUp]) one?.Release();
        audios.Clear();
        audioInjured.Clear();
        audiosTaven.Clear();
        walk = levelUp = null;
    }

    private static void Update(List<AudioData> sounds)
    {
        for (int i = sounds.Count - 1; i >= 0; i--)
            if (!sounds[i].Update(Time.DeltaTime)) sounds.RemoveAt(i);
    }

    // ---- General sounds --------------------------------------------------------------------------------------

    /// <summary>Plays a sound that follows a transform, and returns its id. A looping sound that already plays is not started again.</summary>
    /// <param name="soundtype">The same looping sound can play once for each type.</param>
    public int PlayAudioBind(string audio, Transform tran, LuaTable? audioParams, bool loop, int soundtype) =>
        Play(audio, CreateEvent(audio, tran, audioParams), loop, 0, 0, soundtype);

    /// <summary>
    /// Plays a sound at a position in the world, and returns its id. A looping sound that already plays is not started again, unless it is exclusive.
    /// </summary>
    /// <param name="cd">Seconds of silence between two repetitions.</param>
    /// <param name="triggerId">
    /// An id to stop several sounds at once by <see cref="StopAudio"/>; 0 for none. It no longer works after a call with another id or 0.
    /// </param>
    /// <param name="soundtype">
    /// 2 for an exclusive sound: others by this method and <see cref="PlayAudioBind"/> stop. Loops resume after it, or already at the next call of
    /// this method.
    /// </param>
    public int PlayAudioAt(string audio, float x, float y, float z, LuaTable? audioParams, bool loop, int cd, int triggerId, int soundtype)
    {
        audiotriggerId = triggerId;
        RestoreOthers();
        if (soundtype == 2) SilenceOthers();
        return Play(audio, CreateEvent(audio, new Vector3(x, y, z), audioParams), loop, cd, triggerId, soundtype);
    }

    /// <summary>Plays a footstep at a position in the world.</summary>
    /// <param name="surface">The number of the ground's material, for the sound's parameter "Surface".</param>
    public void PlayAudioAt(string audio, Vector3 place, float surface)
    {
        (steps[0], steps[1]) = (steps[1], steps[0]);
        if (steps[0]?.Event.Path != audio) steps[0] = CreateEvent(audio, place, null);
        if (steps[0] is not { } step) return;
        step.Position = place;
        step.SetParameter("Surface", surface);
        step.Start();
    }

    /// <summary>Stops one sound at once, or fades out all sounds with a trigger id.</summary>
    /// <param name="id">The id of a sound, or the trigger id of the last call of PlayAudioAt; 0 has no effect.</param>
    public void StopAudio(int id)
    {
        bool isTrigger = id != 0 && id == audiotriggerId;
        foreach (var one in audios)
            if (IsMeant(one)) one.Stop(fadesOut: isTrigger);
        audiosTaven.RemoveAll(IsMeant);

        bool IsMeant(AudioData one) => id == (isTrigger ? one.audioIdtrigger : one.audioId);
    }

    /// <summary>Fades out one sound.</summary>
    internal void FadeOut(int id) => audios.Find(one => one.audioId == id)?.Stop(fadesOut: true);

    public void StopAllMusic()
    {
        foreach (var one in audios) one.Stop(fadesOut: true);
        audiosTaven.Clear();
    }

    protected void BindHeight(int id, float height) => audios.Find(one => one.audioId == id)?.BindHeight(height);

    protected void HearFrom(float heroHeight)
    {
        foreach (var one in audios) one.HearFrom(heroHeight);
    }

    private int Play(string audio, Sound? sound, bool loop, int cd, int triggerId, int soundtype)
    {
        if (loop && (audios.Find(one => one.loop && IsSame(one)) ?? audiosTaven.Find(IsSame)) is { } known)
        {
            known.cdtime = cd;
            return known.audioId;
        }

        var data = new AudioData(audio, sound, loop, cd) { audioId = ++audioCount, audioIdtrigger = triggerId, soundType = soundtype };
        audios.Add(data);
        data.Start();
        return data.audioId;

        bool IsSame(AudioData one) => (one.key, one.audioIdtrigger, one.soundType) == (audio, triggerId, soundtype);
    }

    private void SilenceOthers()
    {
        audiosTaven.AddRange(audios.Where(static one => one.loop && !one.isTavern));
        foreach (var one in audios) one.Stop(fadesOut: false);
        audios.Clear();
    }

    private void RestoreOthers()
    {
        foreach (var one in audiosTaven) one.loop = true;
        audios.AddRange(audiosTaven);
        audiosTaven.Clear();
    }

    // ---- Walking, injuries, level-up -------------------------------------------------------------------------

    public void PlayerWalk(string audio, Transform tran, bool loop, float cd, LuaTable? audioParams)
    {
        if (walk?.key == audio && walk.isPlaying) return;
        walk?.Stop(fadesOut: true);
        walk = Start(audio, tran, audioParams, loop, cd);
    }

    /// <summary>Stops the walking sound.</summary>
    /// <param name="audio">Without effect.</param>
    public void PlayerMoving(string audio) => walk?.Stop(fadesOut: false);

    public void PlayingInjuredAudio(string audio, Transform tran) => audioInjured.Add(Start(audio, tran));

    public void StoppingInjuredAudio()
    {
        foreach (var one in audioInjured) one.Stop(fadesOut: true);
    }

    public void IsPlayUpLevel(string audio, Transform tran)
    {
        if (levelUp?.isPlaying != true) levelUp = Start(audio, tran);
    }

    private static AudioData Start(string audio, Transform tran, LuaTable? audioParams = null, bool loop = false, float cd = 0)
    {
        var data = new AudioData(audio, CreateEvent(audio, tran, audioParams), loop, cd);
        data.Start();
        return data;
    }

    // ---- The events of the sound banks -----------------------------------------------------------------------

    protected static Sound? CreateEvent(string audio, Vector3 place, LuaTable? audioParams)
    {
        if (Sounds.Find(audio) is null)
        {
            GameLog.LogError($"EventNotFoundException {audio}");
            return null;
        }

        var sound = Sounds.Create(audio);
        sound.Position = place;
        SetParameter(sound, audioParams);
        return sound;
    }

    protected static void SetParameter(Sound? sound, LuaTable? audioParams)
    {
        if (sound is null || audioParams is null) return;
        foreach (var (name, _) in audioParams.Pairs())
            if (name is string key) sound.SetParameter(key, audioParams.Get(key, 0f));
    }

    private static Sound? CreateEvent(string audio, Transform tran, LuaTable? audioParams)
    {
        var sound = CreateEvent(audio, tran.Position, audioParams);
        sound?.AttachTo(tran);
        return sound;
    }
}
