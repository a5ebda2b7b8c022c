namespace Nimbrel;

/// <summary>A category of the server directory, with servers or further categories.</summary>
public sealed class CategoryNode() : TreeNodeBase(TreeNodeType.Category);
