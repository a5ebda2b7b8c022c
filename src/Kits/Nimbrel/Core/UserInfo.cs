namespace Nimbrel;

/// <summary>Who plays, as the cloud kit knows them.</summary>
public class UserInfo : CorvaleBufferBase
{
    public int ChannelID;
    public string OpenID = "";

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(ChannelID);
        writer.Write(OpenID);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.Read(ref ChannelID);
        reader.Read(ref OpenID);
    }
}
