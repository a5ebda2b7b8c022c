namespace Nimbrel;

/// <summary>Several trees of the directory.</summary>
public class TreeCollection : CorvaleBufferBase
{
    public List<TreeInfo> Trees = [];

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(Trees);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.ReadNew(Trees);
    }
}
