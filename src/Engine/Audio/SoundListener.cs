namespace Engine.Audio;

/// <summary>The ears of the player. Of several the newest hears.</summary>
[Exposed]
public sealed class SoundListener : Behaviour
{
    private static readonly List<SoundListener> all = [];

    /// <summary>The one that hears now, or null.</summary>
    internal static SoundListener? Current => all.Count > 0 ? all[^1] : null;

    protected internal override void OnEnable() => all.Add(this);

    protected internal override void OnDisable() => all.Remove(this);
}
