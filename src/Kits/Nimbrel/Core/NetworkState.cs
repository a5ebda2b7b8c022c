namespace Nimbrel;

/// <summary>How the device reaches the network.</summary>
public enum NetworkState
{
    NotReachable,
    ReachableViaWWAN,
    ReachableViaWiFi,
    ReachableViaOthers,
}
