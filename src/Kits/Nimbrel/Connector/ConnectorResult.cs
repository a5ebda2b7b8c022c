namespace Nimbrel;

/// <summary>The result of an operation of a connection.</summary>
public sealed class ConnectorResult : Result
{
    public long Extend3;

    public ConnectorResult()
    {
    }

    public ConnectorResult(ErrorCode code) : base(code)
    {
    }

    protected override void Exchange(CorvaleFields fields)
    {
        base.Exchange(fields);
        fields.Pass(ref Extend3);
    }

    public override string ToString() => $"{ErrorCode}, {Extend}, {Extend2}, {Extend3}{Reason}";
}

/// <summary>The server to which the client is connected.</summary>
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
