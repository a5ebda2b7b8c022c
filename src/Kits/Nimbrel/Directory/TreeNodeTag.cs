namespace Nimbrel;

/// <summary>What a server is advertised with.</summary>
[Flags]
public enum TreeNodeTag
{
    Hot = 1,
    Recommend = 2,
    New = 4,
    Limited = 8,
    Experience = 16,
}
