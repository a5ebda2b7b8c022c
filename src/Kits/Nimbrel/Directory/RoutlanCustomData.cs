namespace Nimbrel;

/// <summary>What a game keeps with a node of the directory.</summary>
public class RoutlanCustomData : CorvaleBufferBase
{
    public int Attr1;
    public int Attr2;
    public string UserData = "";

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(Attr1);
        writer.Write(Attr2);
        writer.Write(UserData);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.Read(ref Attr1);
        reader.Read(ref Attr2);
        reader.Read(ref UserData);
    }
}
