namespace Nimbrel;

/// <summary>The destination to which the gateway routes a message.</summary>
public class RouteInfoBase(RouteType type) : CorvaleBufferBase
{
    public RouteType RouteType = type;

    /// <summary>Whether the message may be lost.</summary>
    public bool AllowLost;

    public RouteInfoBase() : this(RouteType.None)
    {
    }

    public static RouteInfoBase CreateRouteInfo(RouteType type) => type switch
    {
        RouteType.Zone => new ZoneRouteInfo(),
        RouteType.Server => new ServerRouteInfo(),
        RouteType.Name => new NameRouteInfo(),
        RouteType.NameData => new NameDataRouteInfo(),
        _ => new RouteInfoBase(type),
    };

    public RouteInfoBase CopyInstance() => (RouteInfoBase)MemberwiseClone();

    protected override void Exchange(CorvaleFields fields)
    {
        fields.PassEnum(ref RouteType);
        fields.Pass(ref AllowLost);
    }
}

public sealed class ZoneRouteInfo() : RouteInfoBase(RouteType.Zone)
{
    public uint TypeId;
    public uint ZoneId;

    protected override void Exchange(CorvaleFields fields)
    {
        base.Exchange(fields);
        fields.Pass(ref TypeId);
        fields.Pass(ref ZoneId);
    }
}

public sealed class ServerRouteInfo() : RouteInfoBase(RouteType.Server)
{
    public ulong ServerId;

    protected override void Exchange(CorvaleFields fields)
    {
        base.Exchange(fields);
        fields.Pass(ref ServerId);
    }
}

public sealed class NameRouteInfo() : RouteInfoBase(RouteType.Name)
{
    public string ServiceName = "";

    protected override void Exchange(CorvaleFields fields)
    {
        base.Exchange(fields);
        fields.Pass(ref ServiceName);
    }
}

public sealed class NameDataRouteInfo() : RouteInfoBase(RouteType.NameData)
{
    public string ServiceName = "";
    public string UserData = "";

    protected override void Exchange(CorvaleFields fields)
    {
        base.Exchange(fields);
        fields.Pass(ref ServiceName);
        fields.Pass(ref UserData);
    }
}

public enum RouteType
{
    None = 0,
    Zone = 1,
    Server = 2,
    LoginPosition = 3,
    Name = 4,
    NameData = 5,
}
