namespace Nimbrel.Vantkit;

/// <summary>Where the player is.</summary>
public class VantkitLBSLocationRet : VantkitBaseRet
{
    [Wire("longitude")] public double Longitude { get; set; }

    [Wire("latitude")] public double Latitude { get; set; }
}
