/*
 * Passes guild and chat group requests straight to the account kit, without checking or changing
 * the arguments. The request methods return nothing, so a caller can't learn the outcome from
 * them; group events go to a handler with an empty body.
 */
using Nimbrel.Vantkit;

namespace VantkitVelmora;

/// <summary>Connects guilds to chat groups of the channel. The results are ignored.</summary>
public sealed class VantkitGroupMoudle : VantkitModuleBase
{
    /// <summary>
    /// The handler is static, so the same method can be removed again without keeping a delegate.
    /// </summary>
    protected override void RegisterLoginObserver() => VantkitGroup.GroupRetEvent += OnGroupRetEvent;

    protected override void UnregisterLoginObserver() => VantkitGroup.GroupRetEvent -= OnGroupRetEvent;

    /// <summary>
    /// Nearly all arguments in this class are strings, so the compiler does not notice swapped
    /// ones. The order differs between methods: the role name comes before the zone here, but after
    /// the role id in RemindToBindGroup.
    /// </summary>
    public void CreateGroup(string unionID, string unionName, string roleName, string zoneID, string roleID, string extraJson) =>
        VantkitGroup.CreateGroup(unionID, unionName, roleName, zoneID, roleID, extraJson);

    public void BindGroup(string unionID, string zoneID, string roleID, string groupID, string groupName, string extraJson) =>
        VantkitGroup.BindGroup(unionID, zoneID, roleID, groupID, groupName, extraJson);

    public void UnbindGroup(string unionID, string unionName, string zoneID, string roleID, string extraJson) =>
        VantkitGroup.UnbindGroup(unionID, unionName, zoneID, roleID, extraJson);

    public void GetGroupList() => VantkitGroup.GetGroupList();

    public void RemindToBindGroup(string unionID, string zoneID, string roleID, string roleName, string leaderOpenID, string leaderRoleID, string extraJson) =>
        VantkitGroup.RemindToBindGroup(unionID, zoneID, roleID, roleName, leaderOpenID, leaderRoleID, extraJson);

    public void GetGroupState(string unionID, string zoneID, string extraJson) => VantkitGroup.GetGroupState(unionID, zoneID, extraJson);

    public void GetGroupRelation(string targetID, string extraJson) => VantkitGroup.GetGroupRelation(targetID, extraJson);

    public void JoinGroup(string unionID, string zoneID, string roleID, string groupID, string extraJson) =>
        VantkitGroup.JoinGroup(unionID, zoneID, roleID, groupID, extraJson);

    /// <summary>
    /// The message comes first and the guild id second, unlike in the other guild requests.
    /// </summary>
    public void SendGroupMessage(VantkitGroupMessage groupMessage, string unionID) => VantkitGroup.SendGroupMessage(groupMessage, unionID);

    private static void OnGroupRetEvent(VantkitGroupRet result)
    {
    }
}
