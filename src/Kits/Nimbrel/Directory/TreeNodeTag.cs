namespace Nimbrel;

/// <summary>The labels with which a server is advertised.</summary>
[Flags]
public enum TreeNodeTag
{
    Hot = 1,
    Recommend = 2,
    New = 4,
    Limited = 8,
    Experience = 16,
}
