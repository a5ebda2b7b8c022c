namespace Nimbrel;

/// <summary>What a node of the directory is.</summary>
public enum TreeNodeType
{
    Category,
    Leaf,
}
