namespace Nimbrel;

/// <summary>Who waits, and where the queue is.</summary>
public class QueueInitInfo : CorvaleBufferBase
{
    public string Url = "";
    public string AppId = "";
    public string OpenId = "";
    public string Token = "";
    public int AuthType;
    public ChannelType Channel;
    public bool EnableManualUpdate;

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(Url);
        writer.Write(AppId);
        writer.Write(OpenId);
        writer.Write(Token);
        writer.Write(AuthType);
        writer.Write(Channel);
        writer.Write(EnableManualUpdate);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.Read(ref Url);
        reader.Read(ref AppId);
        reader.Read(ref OpenId);
        reader.Read(ref Token);
        reader.Read(ref AuthType);
        reader.ReadEnum(ref Channel);
        reader.Read(ref EnableManualUpdate);
    }
}
