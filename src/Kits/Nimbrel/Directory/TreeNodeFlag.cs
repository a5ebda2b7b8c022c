namespace Nimbrel;

/// <summary>How full a server is.</summary>
[Flags]
public enum TreeNodeFlag
{
    Heavy = 16,
    Crown = 32,
    Fine = 64,
    Unavailable = 128,
}
