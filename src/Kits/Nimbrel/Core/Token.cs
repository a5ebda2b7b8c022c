namespace Nimbrel;

/// <summary>A proof of who the player is.</summary>
public class Token : CorvaleBufferBase
{
    public TokenType Type;
    public string Value = "";
    public long Expire;

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(Type);
        writer.Write(Value);
        writer.Write(Expire);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.ReadEnum(ref Type);
        reader.Read(ref Value);
        reader.Read(ref Expire);
    }
}
