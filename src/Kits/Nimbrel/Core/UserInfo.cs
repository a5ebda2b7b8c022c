namespace Nimbrel;

/// <summary>Who plays, as the cloud kit knows them.</summary>
public class UserInfo : CorvaleBufferBase
{
    public int ChannelID;
    public string OpenID = "";

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(ref ChannelID);
        fields.Pass(ref OpenID);
    }
}
