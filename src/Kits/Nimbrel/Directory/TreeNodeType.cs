namespace Nimbrel;

/// <summary>The type of a node of the directory.</summary>
public enum TreeNodeType
{
    Category,
    Leaf,
}
