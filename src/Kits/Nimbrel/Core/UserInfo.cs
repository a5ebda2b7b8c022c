namespace Nimbrel;

/// <summary>The player's identity for the cloud kit.</summary>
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
