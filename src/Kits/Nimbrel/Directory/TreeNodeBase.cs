namespace Nimbrel;

/// <summary>A place in the directory.</summary>
public abstract class TreeNodeBase(TreeNodeType type) : CorvaleBufferBase
{
    private TreeNodeType type = type;

    public int Id;
    public int ParentId;
    public string Name = "";

    /// <summary>See <see cref="TreeNodeTag"/>.</summary>
    public TreeNodeTag Tag;

    /// <summary>Null when the game keeps nothing there.</summary>
    public RoutlanCustomData? CustomData = new();

    public TreeNodeType Type => type;

    public bool IsCategory() => type == TreeNodeType.Category;

    public bool IsLeaf() => type == TreeNodeType.Leaf;

    public override void BeforeEncode(CorvaleBufferWriter writer)
    {
        writer.Write(type);
        writer.Write(Id);
        writer.Write(ParentId);
        writer.Write(Name);
        writer.Write(Tag);
        writer.Write(CustomData);
    }

    public override void BeforeDecode(CorvaleBufferReader reader)
    {
        reader.ReadEnum(ref type);
        reader.Read(ref Id);
        reader.Read(ref ParentId);
        reader.Read(ref Name);
        reader.ReadEnum(ref Tag);
        reader.Read(CustomData);
    }
}
