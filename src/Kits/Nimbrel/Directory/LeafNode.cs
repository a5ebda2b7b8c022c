namespace Nimbrel;

/// <summary>A server.</summary>
public sealed class LeafNode() : TreeNodeBase(TreeNodeType.Leaf)
{
    public TreeNodeFlag Flag;

    /// <summary>Its address, with or without a port.</summary>
    public string Url = "";

    public RoutlanRoleCollection RoleCollection = new();

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(Flag);
        writer.Write(Url);
        writer.Write(RoleCollection);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.ReadEnum(ref Flag);
        reader.Read(ref Url);
        reader.Read(RoleCollection);
    }
}
