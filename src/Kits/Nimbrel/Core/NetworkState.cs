namespace Nimbrel;

/// <summary>The type of the network connection.</summary>
public enum NetworkState
{
    NotReachable,
    ReachableViaWWAN,
    ReachableViaWiFi,
    ReachableViaOthers,
}
