namespace Nimbrel;

/// <summary>How an operation of a connection went.</summary>
public sealed class ConnectorResult : CorvaleBufferBase
{
    public ErrorCode ErrorCode;
    public string Reason = "";
    public int Extend;
    public int Extend2;
    public long Extend3;

    public ConnectorResult()
    {
    }

    public ConnectorResult(ErrorCode code) => ErrorCode = code;

    public bool IsSuccess => ErrorCode == ErrorCode.Success;

    protected override void Exchange(CorvaleFields fields)
    {
        fields.PassEnum(ref ErrorCode);
        fields.Pass(ref Reason);
        fields.Pass(ref Extend);
        fields.Pass(ref Extend2);
        fields.Pass(ref Extend3);
    }

    public override string ToString() => $"{ErrorCode}, {Extend}, {Extend2}, {Extend3}{Reason}";
}

/// <summary>Who answers.</summary>
public sealed class ConnectedInfo : CorvaleBufferBase
{
    public string currentIP = "";
    public ulong currentServerID;

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(ref currentIP);
        fields.Pass(ref currentServerID);
    }
}
