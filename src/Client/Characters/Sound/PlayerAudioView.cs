using Scripting;

namespace KX.Game;

/// <summary>The hero's sounds, and the music of where he is.</summary>
public class PlayerAudioView : AudioView
{
    public bool isBGMPlaying => false;

    public Action? actionBGMStopped { get; set; }

    public void PlayBGMusic(string bgm, LuaTable? bgmParams)
    {
    }

    /// <summary>Lets the music fade out.</summary>
    public bool StopBGMusic() => true;

    /// <summary>Ends the music at once.</summary>
    public void KillBGMusic()
    {
    }

    public void SetAudioBoundHeight(int id, float srcHeight)
    {
    }
}
