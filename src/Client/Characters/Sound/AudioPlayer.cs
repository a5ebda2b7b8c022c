using Scripting;

namespace KX.Game;

/// <summary>Lets an object be heard that is nobody: a door, a fire, the launcher's stage.</summary>
[Exposed]
public class AudioPlayer : Behaviour
{
    private AudioView? view;

    public AudioView audioView => view.OrNull() ?? (view = GameObject.GetOrAddComponent<AudioView>());

    /// <summary>Plays a sound from where the object is now, and gives its number.</summary>
    [Exposed] public int PlayAudio(string audio, LuaTable? parameters, bool loop) => PlayAudioAt(audio, Transform.Position, parameters, loop, 0, 0);

    /// <param name="cd">Seconds between two times, when it is repeated.</param>
    [Exposed]
    public int PlayAudioAt(string audio, Vector3 position, LuaTable? parameters, bool loop, int cd, int triggerId) =>
        audioView.PlayAudioAt(audio, position.X, position.Y, position.Z, parameters, loop, cd, triggerId, 0);

    /// <summary>Plays a sound that goes where the object goes.</summary>
    [Exposed] public int PlayAudioBind(string audio, LuaTable? parameters, bool loop) => audioView.PlayAudioBind(audio, Transform, parameters, loop, 0);

    [Exposed] public void StopAudioById(int id) => view.OrNull()?.StopAudio(id);
}
