namespace Nimbrel;

/// <summary>The load or availability of a server.</summary>
[Flags]
public enum TreeNodeFlag
{
    Heavy = 16,
    Crown = 32,
    Fine = 64,
    Unavailable = 128,
}
