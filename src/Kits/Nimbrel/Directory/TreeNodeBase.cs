namespace Nimbrel;

/// <summary>A node in the directory of game servers: a server or a category.</summary>
public abstract class TreeNodeBase(TreeNodeType type) : CorvaleBufferBase
{
    private TreeNodeType type = type;

    public int Id;
    public int ParentId;
    public string Name = "";

    public TreeNodeTag Tag;

    /// <summary>Data that the game stores with the node.</summary>
    public RoutlanCustomData? CustomData = new();

    public TreeNodeType Type => type;

    public bool IsCategory() => type == TreeNodeType.Category;

    public bool IsLeaf() => type == TreeNodeType.Leaf;

    public override void BeforeEncode(CorvaleBufferWriter writer) => ExchangeHead(new CorvaleFields(writer));

    public override void BeforeDecode(CorvaleBufferReader reader) => ExchangeHead(new CorvaleFields(reader));

    private void ExchangeHead(CorvaleFields fields)
    {
        fields.PassEnum(ref type);
        fields.Pass(ref Id);
        fields.Pass(ref ParentId);
        fields.Pass(ref Name);
        fields.PassEnum(ref Tag);
        // The format can't represent null.
        fields.Pass(CustomData ??= new RoutlanCustomData());
    }
}
