namespace Nimbrel;

/// <summary>The result of an operation of the cloud kit, with its reason.</summary>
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

    protected override void Exchange(CorvaleFields fields)
    {
        fields.PassEnum(ref ErrorCode);
        fields.Pass(ref Reason);
        fields.Pass(ref Extend);
        fields.Pass(ref Extend2);
    }

    public override string ToString() => Reason.Length > 0 ? $"{ErrorCode} ({Reason})" : ErrorCode.ToString();
}
