namespace Nimbrel;

/// <summary>How an operation of the cloud kit went, with its reason.</summary>
public class Result : CorvaleBufferBase
{
    public static readonly Result Success = new(ErrorCode.Success);

    public static readonly Result InnerError = new(ErrorCode.InnerError);

    public ErrorCode ErrorCode;
    public string Reason = "";
    public int Extend;
    public int Extend2;

    public Result()
    {
    }

    public Result(ErrorCode code) => ErrorCode = code;

    public bool IsSuccess => ErrorCode == ErrorCode.Success;

    public override void WriteTo(CorvaleBufferWriter writer)
    {
        writer.Write(ErrorCode);
        writer.Write(Reason);
        writer.Write(Extend);
        writer.Write(Extend2);
    }

    public override void ReadFrom(CorvaleBufferReader reader)
    {
        reader.ReadEnum(ref ErrorCode);
        reader.Read(ref Reason);
        reader.Read(ref Extend);
        reader.Read(ref Extend2);
    }

    public override string ToString() => Reason.Length > 0 ? $"{ErrorCode} ({Reason})" : ErrorCode.ToString();
}
