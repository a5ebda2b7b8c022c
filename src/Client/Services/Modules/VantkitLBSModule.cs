/*
 * Forwards location requests to the account kit. They return nothing to the caller, and four kinds
 * of location event end in one empty handler.
 */
using Nimbrel.Vantkit;

namespace VantkitVelmora;

/// <summary>Requests the player's location. The results are ignored.</summary>
public sealed class VantkitLBSModule : VantkitModuleBase
{
    /// <summary>
    /// Each event added here must also be removed in UnregisterLoginObserver, or the kit would keep
    /// calling the handler.
    /// </summary>
    protected override void RegisterLoginObserver()
    {
        VantkitLBS.LBSLocationRetEvent += OnLBSRetEvent;
        VantkitLBS.LBSRelationRetEvent += OnLBSRetEvent;
        VantkitLBS.LBSIPInfoRetEvent += OnLBSRetEvent;
        VantkitLBS.LBSRetEvent += OnLBSRetEvent;
    }

    protected override void UnregisterLoginObserver()
    {
        VantkitLBS.LBSLocationRetEvent -= OnLBSRetEvent;
        VantkitLBS.LBSRelationRetEvent -= OnLBSRetEvent;
        VantkitLBS.LBSIPInfoRetEvent -= OnLBSRetEvent;
        VantkitLBS.LBSRetEvent -= OnLBSRetEvent;
    }

    public void GetLocation() => VantkitLBS.GetLocation();

    public void GetNearby() => VantkitLBS.GetNearby();

    public void ClearLocationInfo() => VantkitLBS.ClearLocation();

    public void GetIPInfo() => VantkitLBS.GetIPInfo();

    /// <summary>
    /// One handler fits all four events, because it takes the general result type.
    /// </summary>
    private static void OnLBSRetEvent(VantkitBaseRet result)
    {
    }
}
