using Engine.Audio;
using KX.Core;
using Scripting;

namespace KX.Game;

/// <summary>The hero's sounds, and background music that scripts start through the hero.</summary>
public class PlayerAudioView : AudioView
{
    private Sound? bgMusic;
    private string? curPath;

    public bool isBGMPlaying => bgMusic?.State is not (null or SoundState.Stopped or SoundState.Stopping);

    /// <summary>Called when the music has played to its end. Without a handler, the music repeats.</summary>
    public Action? actionBGMStopped { get; set; }

    protected override void OnFrame()
    {
        base.OnFrame();
        if (bgMusic is not null && !isBGMPlaying) OnMusicOver();
        if (HeroTransforms.Agent.OrNull() is { } hero) HearFrom(hero.Position.Y);
    }

    protected override void OnDestroy()
    {
        base.OnDestroy();
        KillBGMusic();
    }

    /// <summary>Fades the current music out and starts another. If the requested music already plays, changes only its parameters.</summary>
    public void PlayBGMusic(string bgm, LuaTable? bgmParams)
    {
        if (bgm != curPath)
        {
            StopBGMusic();
            curPath = bgm;
            bgMusic = CreateEvent(bgm, Vector3.Zero, bgmParams);
            bgMusic?.Start();
        }
        else
        {
            SetParameter(bgMusic, bgmParams);
        }
    }

    /// <summary>Fades the music out. Always returns true.</summary>
    public bool StopBGMusic() => EndMusic(fadesOut: true);

    /// <summary>Stops the music at once.</summary>
    public void KillBGMusic() => EndMusic(fadesOut: false);

    /// <summary>
    /// Sets the parameter "height" of a sound to the hero's height above <paramref name="srcHeight"/>, whenever that has changed by over 2 m.
    /// Ignores 3D sounds.
    /// </summary>
    public void SetAudioBoundHeight(int id, float srcHeight) => BindHeight(id, srcHeight);

    private void OnMusicOver()
    {
        if (actionBGMStopped is null)
        {
            bgMusic!.Start();
            return;
        }

        (bgMusic, curPath) = (null, null);
        actionBGMStopped();
    }

    private bool EndMusic(bool fadesOut)
    {
        bgMusic?.Stop(fadesOut);
        (bgMusic, curPath) = (null, null);
        return true;
    }
}
