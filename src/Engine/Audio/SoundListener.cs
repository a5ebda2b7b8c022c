namespace Engine.Audio;

/// <summary>The listener: the position from which sounds are heard. Of several, the most recently enabled one counts.</summary>
[Exposed]
public sealed class SoundListener : Behaviour
{
    private static readonly List<SoundListener> all = [];

    /// <summary>The active listener. If it is null, sounds are heard from the main camera.</summary>
    internal static SoundListener? Current => all.Count > 0 ? all[^1] : null;

    protected internal override void OnEnable() => all.Add(this);

    protected internal override void OnDisable() => all.Remove(this);
}
