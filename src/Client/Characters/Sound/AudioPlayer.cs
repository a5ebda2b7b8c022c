using Scripting;

namespace KX.Game;

/// <summary>Plays sounds that don't belong to an entity, such as the background music.</summary>
[Exposed]
public class AudioPlayer : Behaviour
{
    private AudioView? view;

    public AudioView audioView => view.OrNull() ?? (view = GameObject.GetOrAddComponent<AudioView>());

    /// <summary>Plays a sound at the object's current position, and returns its id.</summary>
    /// <param name="parameters">The values of the sound's parameters, by name.</param>
    [Exposed] public int PlayAudio(string audio, LuaTable? parameters, bool loop) => PlayAudioAt(audio, Transform.Position, parameters, loop, 0, 0);

    /// <summary>Plays a sound at a position in the world, and returns its id.</summary>
    /// <param name="cd">Seconds of silence between two repetitions.</param>
    /// <param name="triggerId">
    /// An id to stop several sounds by <see cref="StopAudioById"/>; 0 for none. It no longer works after <see cref="PlayAudio"/>, or after a call
    /// with another id or 0.
    /// </param>
    [Exposed]
    public int PlayAudioAt(string audio, Vector3 position, LuaTable? parameters, bool loop, int cd, int triggerId) =>
        audioView.PlayAudioAt(audio, position.X, position.Y, position.Z, parameters, loop, cd, triggerId, 0);

    /// <summary>Plays a sound that follows the object, and returns its id.</summary>
    /// <param name="parameters">The values of the sound's parameters, by name.</param>
    [Exposed] public int PlayAudioBind(string audio, LuaTable? parameters, bool loop) => audioView.PlayAudioBind(audio, Transform, parameters, loop, 0);

    [Exposed] public void StopAudioById(int id) => view.OrNull()?.StopAudio(id);
}
