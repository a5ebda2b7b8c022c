namespace Nimbrel;

/// <summary>The type of a node of the server directory.</summary>
public enum TreeNodeType
{
    Category,
    Leaf,
}
