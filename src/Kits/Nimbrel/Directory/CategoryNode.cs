namespace Nimbrel;

/// <summary>A group of servers, or of groups.</summary>
public sealed class CategoryNode() : TreeNodeBase(TreeNodeType.Category);
