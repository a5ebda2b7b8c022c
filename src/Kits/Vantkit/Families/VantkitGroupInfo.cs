/*
 * Describes one entry of the list in VantkitGroupRet; GroupId reads "gc" here, but "groupID"
 * there.
 */
namespace Nimbrel.Vantkit;

/// <summary>A chat group.</summary>
public class VantkitGroupInfo : JsonSerializable
{
    [Wire("gc")] public string? GroupId { get; set; }

    [Wire("group_name")] public string? GroupName { get; set; }

    [Wire("extraJson")] public string? ExtraJson { get; set; }
}
