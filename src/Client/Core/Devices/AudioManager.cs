using Engine.Audio;
using KX.Core;

namespace KX.Manager;

/// <summary>Plays single sounds for the scripts, and turns whole groups of them up and down.</summary>
[Exposed]
public class AudioManager : View
{
    /// <summary>The settings that the scripts tell; they put them into force themselves.</summary>
    [Exposed] public override string[] messages => ["MSG_SETTING_INITIALIZED", "backGroundMusic", "gameSoundEffect", "characterVoice"];

    [Exposed] public void MuteAudio(bool isMute, string bus) => Sounds.GetBus(bus).IsMuted = isMute;

    [Exposed] public void SetAudioVolume(float volume, string bus) => Sounds.GetBus(bus).Volume = volume;

    [Exposed] public void PlayOneShot(string audioEvent) => Sounds.PlayOnce(audioEvent);
}
