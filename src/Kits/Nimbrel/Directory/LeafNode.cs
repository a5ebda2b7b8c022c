namespace Nimbrel;

/// <summary>A game server in the cloud kit's directory.</summary>
public sealed class LeafNode() : TreeNodeBase(TreeNodeType.Leaf)
{
    public TreeNodeFlag Flag;

    /// <summary>The server's address, with or without a port.</summary>
    public string Url = "";

    public RoutlanRoleCollection RoleCollection = new();

    protected override void Exchange(CorvaleFields fields)
    {
        fields.PassEnum(ref Flag);
        fields.Pass(ref Url);
        fields.Pass(RoleCollection);
    }
}
