namespace Nimbrel;

/// <summary>The type of the network connection, including the generation of the mobile network.</summary>
public enum DetailNetworkState
{
    NotReachable,
    Reserve1,
    ReachableViaWiFi,
    ReachableViaOthers,
    ReachableViaWWAN_UNKNOWN,
    _2G,
    _3G,
    _4G,
}
