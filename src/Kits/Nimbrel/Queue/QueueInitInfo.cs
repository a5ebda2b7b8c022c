namespace Nimbrel;

/// <summary>The identity of the waiting player, and the address of the login queue.</summary>
public class QueueInitInfo : CorvaleBufferBase
{
    public string Url = "";
    public string AppId = "";
    public string OpenId = "";
    public string Token = "";
    public int AuthType;
    public ChannelType Channel;
    public bool EnableManualUpdate;

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(ref Url);
        fields.Pass(ref AppId);
        fields.Pass(ref OpenId);
        fields.Pass(ref Token);
        fields.Pass(ref AuthType);
        fields.PassEnum(ref Channel);
        fields.Pass(ref EnableManualUpdate);
    }
}
