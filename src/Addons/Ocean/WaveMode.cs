namespace Addons.Ocean;

/// <summary>How finely waves are drawn. The numbers are stored.</summary>
[Exposed]
public enum WaveMode
{
    Fast = 0,
    High = 1,
}
