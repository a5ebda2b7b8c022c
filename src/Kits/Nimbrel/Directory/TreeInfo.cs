namespace Nimbrel;

/// <summary>A tree of categories and servers, parents first.</summary>
public class TreeInfo : CorvaleBufferBase
{
    public List<NodeWrapper> Nodes = [];

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(Nodes);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.ReadNew(Nodes);
    }
}
