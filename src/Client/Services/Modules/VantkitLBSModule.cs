using Nimbrel.Vantkit;

namespace VantkitVelmora;

/// <summary>Asks where the player is. Nothing in the game follows from the answers.</summary>
public sealed class VantkitLBSModule : VantkitModuleBase
{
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

    private static void OnLBSRetEvent(VantkitBaseRet result)
    {
    }
}
