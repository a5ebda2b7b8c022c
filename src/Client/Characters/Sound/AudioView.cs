using KX.Core;
using Scripting;

namespace KX.Game;

/// <summary>The sounds that one entity makes.</summary>
public class AudioView : View
{
    /// <summary>Plays a sound that follows a transform, and gives its number.</summary>
    public int PlayAudioBind(string audio, Transform tran, LuaTable? audioParams, bool loop, int soundtype) => -1;

    /// <param name="cd">Seconds between two times, when it is repeated.</param>
    public int PlayAudioAt(string audio, float x, float y, float z, LuaTable? audioParams, bool loop, int cd, int triggerId, int soundtype) => -1;

    /// <param name="surface">What the ground is made of.</param>
    public int PlayAudioAt(string audio, Vector3 place, float surface) => -1;

    public void StopAudio(int id)
    {
    }

    public void StopAllMusic()
    {
    }

    // ---- Steps, wounds, a level gained -----------------------------------------------------------------------

    public void PlayerWalk(string audio, Transform tran, bool loop, float cd, LuaTable? audioParams)
    {
    }

    /// <summary>Ends the sounds of walking.</summary>
    public void PlayerMoving(string audio)
    {
    }

    public void PlayingInjuredAudio(string audio, Transform tran)
    {
    }

    public void StoppingInjuredAudio()
    {
    }

    public void IsPlayUpLevel(string audio, Transform tran)
    {
    }
}
