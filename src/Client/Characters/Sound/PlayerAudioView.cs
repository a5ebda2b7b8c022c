using Engine.Audio;
using KX.Core;
using Scripting;

namespace KX.Game;

/// <summary>The hero's sounds, and the music of where he is.</summary>
public class PlayerAudioView : AudioView
{
    private Sound? bgMusic;
    private string? curPath;

    public bool isBGMPlaying => bgMusic?.State is not (null or SoundState.Stopped or SoundState.Stopping);

    /// <summary>Hears that the music has come to its end. Without it music begins again.</summary>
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

    /// <summary>Lets another music begin. The same one only takes the values.</summary>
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

    /// <summary>Lets the music fade out.</summary>
    public bool StopBGMusic() => EndMusic(fadesOut: true);

    /// <summary>Ends the music at once.</summary>
    public void KillBGMusic() => EndMusic(fadesOut: false);

    /// <summary>Lets a sound change with how far the hero is above or below a height.</summary>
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
