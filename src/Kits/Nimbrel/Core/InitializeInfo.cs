namespace Nimbrel;

/// <summary>Which game uses the cloud kit.</summary>
public class InitializeInfo : CorvaleBufferBase
{
    public string PluginName = "";
    public long GameId;
    public string GameKey = "";

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(PluginName);
        writer.Write(GameId);
        writer.Write(GameKey);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.Read(ref PluginName);
        reader.Read(ref GameId);
        reader.Read(ref GameKey);
    }
}
