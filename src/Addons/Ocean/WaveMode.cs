namespace Addons.Ocean;

/// <summary>The detail of the waves. The numbers are stored.</summary>
[Exposed]
public enum WaveMode
{
    Fast = 0,
    High = 1,
}
