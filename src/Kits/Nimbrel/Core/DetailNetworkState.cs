namespace Nimbrel;

/// <summary>How the device reaches the network, down to the generation of the mobile one.</summary>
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
