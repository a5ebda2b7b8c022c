using Engine.Audio;

namespace Engine.UI.Theming;

/// <summary>Plays interface sounds. Does nothing before the game's sound banks are loaded, or if they lack the sound.</summary>
[Exposed]
public static class ThemeSounds
{
    /// <summary>The minimum time between two plays of the same sound, in seconds.</summary>
    private const double MinInterval = 0.06;

    private static readonly double[] played = new double[Enum.GetValues<SoundRole>().Length];

    [Exposed]
    public static void Play(SoundRole role)
    {
        double now = Time.RealTime;
        if (role == SoundRole.None || now - played[(int)role] < MinInterval || Sounds.Find(Theme.Current.GetSound(role)) is null) return;
        played[(int)role] = now;
        Sounds.PlayOnce(Theme.Current.GetSound(role));
    }
}
