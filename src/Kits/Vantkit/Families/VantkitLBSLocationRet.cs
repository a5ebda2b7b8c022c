/*
 * Adds the coordinates to VantkitBaseRet; LBSLocationRetEvent of VantkitLBS delivers them.
 */
namespace Nimbrel.Vantkit;

/// <summary>The player's geographic location.</summary>
public class VantkitLBSLocationRet : VantkitBaseRet
{
    [Wire("longitude")] public double Longitude { get; set; }

    [Wire("latitude")] public double Latitude { get; set; }
}
