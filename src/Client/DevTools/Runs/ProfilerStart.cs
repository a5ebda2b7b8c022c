namespace KX.Profiler;

/// <summary>Measures resource after resource.</summary>
public class ProfilerStart : Behaviour
{
    /// <summary>Whether a run is under way.</summary>
    public static bool isProfiling { get; private set; }
}
