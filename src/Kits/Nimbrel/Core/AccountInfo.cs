namespace Nimbrel;

/// <summary>An account with its tokens.</summary>
public class AccountInfo : CorvaleBufferBase
{
    public ChannelType Channel;
    public string OpenId = "";
    public string UserId = "";
    public ulong Uid;
    public List<Token> TokenList = [];

    protected override void Exchange(CorvaleFields fields)
    {
        fields.PassEnum(ref Channel);
        fields.Pass(ref OpenId);
        fields.Pass(ref UserId);
        fields.Pass(ref Uid);
        fields.Pass(TokenList);
    }
}
