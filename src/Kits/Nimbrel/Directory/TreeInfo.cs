namespace Nimbrel;

/// <summary>A tree of categories and servers. Each node contains the id of its parent.</summary>
public class TreeInfo : CorvaleBufferBase
{
    public List<NodeWrapper> Nodes = [];

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(Nodes);
    }
}
