using Engine.Audio;
using KX.Core;

namespace KX.Manager;

/// <summary>Plays one-shot sounds, and mutes audio buses or sets their volume, for scripts.</summary>
[Exposed]
public class AudioManager : View
{
    /// <summary>The messages about sound settings. Receiving them has no effect here: scripts must apply the settings themselves.</summary>
    [Exposed] public override string[] messages => ["MSG_SETTING_INITIALIZED", "backGroundMusic", "gameSoundEffect", "characterVoice"];

    [Exposed] public void MuteAudio(bool isMute, string bus) => Sounds.GetBus(bus).IsMuted = isMute;

    [Exposed] public void SetAudioVolume(float volume, string bus) => Sounds.GetBus(bus).Volume = volume;

    [Exposed] public void PlayOneShot(string audioEvent) => Sounds.PlayOnce(audioEvent);
}
