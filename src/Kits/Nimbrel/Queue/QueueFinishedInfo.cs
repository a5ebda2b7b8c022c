namespace Nimbrel;

/// <summary>The token that admits the player to the server, or the error.</summary>
public class QueueFinishedInfo : CorvaleBufferBase
{
    public ErrorCode ErrCode;
    public string ErrMsg = "";
    public string Token = "";
    public string PassTime = "";
    public string JoinTime = "";

    protected override void Exchange(CorvaleFields fields)
    {
        fields.PassEnum(ref ErrCode);
        fields.Pass(ref ErrMsg);
        fields.Pass(ref Token);
        fields.Pass(ref PassTime);
        fields.Pass(ref JoinTime);
    }
}
