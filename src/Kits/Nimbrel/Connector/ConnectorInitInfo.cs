namespace Nimbrel;

/// <summary>The buffer sizes, encryption and timing of a connection.</summary>
public class ConnectorInitInfo : CorvaleBufferBase
{
    public uint MaxBufferSize;
    public uint MaxSendMessageSize;
    public uint MaxRecvMessageSize;
    public EncryptMethod EncMethod;
    public KeyMaking KeyMakingMethod;

    /// <summary>The parameters of the Diffie-Hellman key exchange.</summary>
    public string DH = "";

    /// <summary>In seconds.</summary>
    public uint Timeout = 10;

    public uint LoopInterval;
    public bool ClearBufferWhenReconnect;
    public uint InfoType;

    protected override void Exchange(CorvaleFields fields)
    {
        fields.Pass(ref MaxBufferSize);
        fields.Pass(ref MaxSendMessageSize);
        fields.Pass(ref MaxRecvMessageSize);
        fields.PassEnum(ref EncMethod);
        fields.PassEnum(ref KeyMakingMethod);
        fields.Pass(ref DH);
        fields.Pass(ref Timeout);
        fields.Pass(ref LoopInterval);
        fields.Pass(ref ClearBufferWhenReconnect);
        fields.Pass(ref InfoType);
    }
}

public sealed class VestordInitInfo : ConnectorInitInfo;

public sealed class PexaInitInfo : ConnectorInitInfo
{
    public PexaInitInfo() => InfoType = (uint)ConnectorType.Pexa;
}

/// <summary>Settings for a connection to a service by its name.</summary>
public sealed class HallondInitInfo : ConnectorInitInfo
{
    public ulong UnitID;
    public string ServiceName = "";

    protected override void Exchange(CorvaleFields fields)
    {
        base.Exchange(fields);
        fields.Pass(ref UnitID);
        fields.Pass(ref ServiceName);
    }
}

public enum EncryptMethod
{
    None = 0,
    Tea = 1,
    Zoffa = 2,
    Aes = 3,
    Aes2 = 4,
}

/// <summary>The source of a connection's encryption key.</summary>
public enum KeyMaking
{
    None = 0,
    Auth = 1,
    Server = 2,
    RawDH = 3,
    EncDH = 4,
}
