namespace Nimbrel;

/// <summary>A group of servers, or of groups.</summary>
public sealed class CategoryNode() : TreeNodeBase(TreeNodeType.Category)
{
    public override void WriteTo(CorvaleBufferWriter writer)
    {
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
    }
}
