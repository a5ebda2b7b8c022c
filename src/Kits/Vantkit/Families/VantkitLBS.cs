/*
 * Requests location data from the account kit and distributes the answers. The public methods take
 * no arguments and return nothing, so results reach the game through the events. Each internal
 * method receives JSON and passes it to Vantkit.Raise with the event for its answer type.
 */
namespace Nimbrel.Vantkit;

/// <summary>Location-based services: the player's location, and players nearby.</summary>
public static class VantkitLBS
{
    public static event OnVantkitRetEventHandler<VantkitLBSLocationRet>? LBSLocationRetEvent;
    public static event OnVantkitRetEventHandler<VantkitLBSRelationRet>? LBSRelationRetEvent;
    public static event OnVantkitRetEventHandler<VantkitLBSIPInfoRet>? LBSIPInfoRetEvent;
    /// <summary>
    /// Carries only the base fields; location, nearby players and country have events with richer
    /// types.
    /// </summary>
    public static event OnVantkitRetEventHandler<VantkitBaseRet>? LBSRetEvent;

    public static void GetLocation() => Vantkit.Call("GetLocation", "getLocationAdapter");

    public static void ClearLocation() => Vantkit.Call("ClearLocation ", "clearLocationAdapter");

    public static void GetNearby() => Vantkit.Call("GetNearby ", "getNearbyAdapter");

    /// <summary>Requests the country of the client's IP address.</summary>
    public static void GetIPInfo() => Vantkit.Call("GetIPInfo jsonJsParam=", "getIPInfoAdapter");

    /// <summary>
    /// The event is null while nobody has subscribed, so subscribe before sending a request.
    /// </summary>
    internal static void OnLBSLocationRet(string json) => Vantkit.Raise(json, LBSLocationRetEvent);

    internal static void OnLBSBaseRet(string json) => Vantkit.Raise(json, LBSRetEvent);

    internal static void OnLBSRelationRet(string json) => Vantkit.Raise(json, LBSRelationRetEvent);

    internal static void OnLBSIPInfoRet(string json) => Vantkit.Raise(json, LBSIPInfoRetEvent);
}
