/*
 * Adds the list of nearby players to VantkitBaseRet; IsLost is text, not a boolean.
 */
namespace Nimbrel.Vantkit;

/// <summary>Players nearby.</summary>
public class VantkitLBSRelationRet : VantkitBaseRet
{
    [Wire("is_lost")] public string? IsLost { get; set; }

    [Wire("personList")] public List<VantkitLBSPersonInfo>? PersonInfoList { get; set; }
}
