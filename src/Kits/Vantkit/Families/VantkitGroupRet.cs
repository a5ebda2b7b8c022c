namespace Nimbrel.Vantkit;

/// <summary>An answer about the chat groups of a guild.</summary>
public class VantkitGroupRet : VantkitBaseRet
{
    [Wire("status")] public int Status { get; set; }

    [Wire("groupID")] public string? GroupId { get; set; }

    [Wire("groupName")] public string? GroupName { get; set; }

    [Wire("groupOpenID")] public string? GroupOpenID { get; set; }

    [Wire("group_list")] public List<VantkitGroupInfo>? GroupInfo { get; set; }
}
