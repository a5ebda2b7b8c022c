namespace Nimbrel;

/// <summary>The pass to the server, or why there is none.</summary>
public class QueueFinishedInfo : CorvaleBufferBase
{
    public ErrorCode ErrCode;
    public string ErrMsg = "";
    public string Token = "";
    public string PassTime = "";
    public string JoinTime = "";

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(ErrCode);
        writer.Write(ErrMsg);
        writer.Write(Token);
        writer.Write(PassTime);
        writer.Write(JoinTime);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.ReadEnum(ref ErrCode);
        reader.Read(ref ErrMsg);
        reader.Read(ref Token);
        reader.Read(ref PassTime);
        reader.Read(ref JoinTime);
    }
}
