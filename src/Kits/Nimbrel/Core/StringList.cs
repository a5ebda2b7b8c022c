namespace Nimbrel;

/// <summary>A list of texts.</summary>
public class StringList : CorvaleBufferBase
{
    public List<string> Slist = [];

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(Slist);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.ReadNew(Slist);
    }
}
