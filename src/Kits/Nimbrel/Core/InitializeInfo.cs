namespace Nimbrel;

/// <summary>Identifies the game to the cloud kit.</summary>
public class InitializeInfo : CorvaleBufferBase
{
    public string PluginName = "";
    public long GameId;
    public string GameKey = "";

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(ref PluginName);
        fields.Pass(ref GameId);
        fields.Pass(ref GameKey);
    }
}
