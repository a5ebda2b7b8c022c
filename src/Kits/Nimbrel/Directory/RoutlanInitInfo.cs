namespace Nimbrel;

/// <summary>Who asks the directory, and where it is.</summary>
public class RoutlanInitInfo : CorvaleBufferBase
{
    public string OpenID = "";
    public string Url = "";
    public bool EnableManualUpdate;
    public int MaxIdleTime = 3;

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(OpenID);
        writer.Write(Url);
        writer.Write(EnableManualUpdate);
        writer.Write(MaxIdleTime);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.Read(ref OpenID);
        reader.Read(ref Url);
        reader.Read(ref EnableManualUpdate);
        reader.Read(ref MaxIdleTime);
    }
}
