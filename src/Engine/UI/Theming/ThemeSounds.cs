using Engine.Audio;

namespace Engine.UI.Theming;

/// <summary>Lets the interface be heard. Before the game's sounds are there, and where a bank lacks one, it is silent.</summary>
[Exposed]
public static class ThemeSounds
{
    /// <summary>Seconds in which the same sound doesn't come again.</summary>
    private const double Rest = 0.06;

    private static readonly double[] played = new double[Enum.GetValues<SoundRole>().Length];

    [Exposed]
    public static void Play(SoundRole role)
    {
        double now = Time.RealTime;
        if (role == SoundRole.None || now - played[(int)role] < Rest || Sounds.Find(Theme.Current.GetSound(role)) is null) return;
        played[(int)role] = now;
        Sounds.PlayOnce(Theme.Current.GetSound(role));
    }
}
