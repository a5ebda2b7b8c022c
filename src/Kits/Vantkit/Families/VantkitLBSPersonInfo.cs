/*
 * Extends the general profile with what matters nearby; VantkitLBSRelationRet lists these entries.
 */
namespace Nimbrel.Vantkit;

/// <summary>A player nearby.</summary>
public class VantkitLBSPersonInfo : VantkitPersonInfo
{
    [Wire("distance")] public double Distance { get; set; }

    [Wire("isFriend")] public int IsFriend { get; set; }

    [Wire("timestamp")] public long TimeStamp { get; set; }
}
