using KX.Core;

namespace KX.Manager;

/// <summary>Plays and mutes sounds for the scripts.</summary>
[Exposed]
public class AudioManager : View
{
}
