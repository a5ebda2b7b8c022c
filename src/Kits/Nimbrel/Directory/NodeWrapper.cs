namespace Nimbrel;

/// <summary>A node of the server directory, preceded by its type, from which the reader creates the right class.</summary>
public sealed class NodeWrapper : CorvaleBufferBase
{
    public TreeNodeType Type;
    public TreeNodeBase Node = new CategoryNode();

    public NodeWrapper()
    {
    }

    public NodeWrapper(TreeNodeBase node) => (Type, Node) = (node.Type, node);

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(Type);
        writer.Write(Node);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.ReadEnum(ref Type);
        Node = Type switch
        {
            TreeNodeType.Category => new CategoryNode(),
            TreeNodeType.Leaf => new LeafNode(),
            _ => throw new InvalidDataException($"Unknown type of directory node: {Type}."),
        };
        reader.Read(Node);
    }
}
