namespace Nimbrel;

/// <summary>An account with its tokens.</summary>
public class AccountInfo : CorvaleBufferBase
{
    public ChannelType Channel;
    public string OpenId = "";
    public string UserId = "";
    public ulong Uid;
    public List<Token> TokenList = [];

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(Channel);
        writer.Write(OpenId);
        writer.Write(UserId);
        writer.Write(Uid);
        writer.Write(TokenList);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.ReadEnum(ref Channel);
        reader.Read(ref OpenId);
        reader.Read(ref UserId);
        reader.Read(ref Uid);
        reader.ReadNew(TokenList);
    }
}
