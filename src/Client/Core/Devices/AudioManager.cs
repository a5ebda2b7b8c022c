using KX.Core;

namespace KX.Manager;

/// <summary>Will play and mute sounds for the scripts.</summary>
[Exposed]
public class AudioManager : View
{
}
