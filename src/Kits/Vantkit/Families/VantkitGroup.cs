/*
 * Manages the link between a guild, named by unionID, and a chat group. The public methods hand a
 * log text, an adapter name and the arguments to Vantkit.Call and return nothing. Answers enter as
 * JSON through OnGroupRet and reach subscribers as VantkitGroupRet, whichever operation they
 * belong to.
 */
namespace Nimbrel.Vantkit;

/// <summary>Links a guild of the game to a chat group of the channel.</summary>
public static class VantkitGroup
{
    /// <summary>
    /// One event serves the whole class, so its type has room for both a single group and a list of
    /// groups.
    /// </summary>
    public static event OnVantkitRetEventHandler<VantkitGroupRet>? GroupRetEvent;

    /// <param name="extraJson">Passed on to the account kit.</param>
    public static void CreateGroup(string unionID, string unionName, string roleName, string zoneID, string roleID, string extraJson) => Vantkit.Call(
        $"CreateGroup  unionID={unionID} unionName={unionName} roleName={roleName} zoneID={zoneID} roleID={roleID} extraJson={extraJson}",
        "createGroupAdapter", [unionID, unionName, roleName, zoneID, roleID, extraJson]);

    /// <summary>
    /// The arguments are matched by position and are all strings, so the compiler does not notice
    /// two that are swapped. Keep the array in the order the adapter expects.
    /// </summary>
    public static void BindGroup(string unionID, string zoneID, string roleID, string groupID, string groupName, string extraJson) => Vantkit.Call(
        $"BindGroup  unionID={unionID} zoneID={zoneID} roleID={roleID} groupID={groupID} groupName={groupName} extraJson={extraJson}",
        "bindGroupAdapter", [unionID, zoneID, roleID, groupID, groupName, extraJson]);

    /// <summary>
    /// Takes no guild or player, so the adapter is called without an argument array.
    /// </summary>
    public static void GetGroupList() => Vantkit.Call("GetGroupList", "getGroupListAdapter");

    public static void GetGroupState(string unionID, string zoneID, string extraJson) => Vantkit.Call(
        $"GetGroupState  unionID={unionID} zoneID={zoneID} extraJson={extraJson}", "getGroupStateAdapter", [unionID, zoneID, extraJson]);

    public static void JoinGroup(string unionID, string zoneID, string roleID, string groupID, string extraJson) => Vantkit.Call(
        $"JoinGroup  unionID={unionID} zoneID={zoneID} roleID={roleID} groupID={groupID} extraJson={extraJson}",
        "joinGroupAdapter", [unionID, zoneID, roleID, groupID, extraJson]);

    /// <summary>
    /// Takes unionName in second place, where BindGroup and JoinGroup have zoneID.
    /// </summary>
    public static void UnbindGroup(string unionID, string unionName, string zoneID, string roleID, string extraJson) => Vantkit.Call(
        $"UnbindGroup  unionID={unionID} unionName={unionName} zoneID={zoneID} roleID={roleID} extraJson={extraJson}",
        "unbindGroupAdapter", [unionID, unionName, zoneID, roleID, extraJson]);

    /// <summary>
    /// The role comes as roleID, then roleName, while CreateGroup takes roleName before zoneID and
    /// roleID. The leader is given separately by leaderOpenID and leaderRoleID.
    /// </summary>
    public static void RemindToBindGroup(
        string unionID, string zoneID, string roleID, string roleName, string leaderOpenID, string leaderRoleID, string extraJson) => Vantkit.Call(
        $"RemindToBindGroup  unionID={unionID} zoneID={zoneID} roleID={roleID} roleName={roleName} leaderOpenID={leaderOpenID} leaderRoleID={leaderRoleID} extraJson={extraJson}",
        "remindToBindGroupAdapter", [unionID, zoneID, roleID, roleName, leaderOpenID, leaderRoleID, extraJson]);

    /// <summary>
    /// The message travels as the text of groupMessage.ToString(), so it must not be null.
    /// </summary>
    public static void SendGroupMessage(VantkitGroupMessage groupMessage, string unionID) => Vantkit.Call(
        $"SendGroupMessage  groupMessageJson={groupMessage} unionID={unionID}", "sendGroupMessageAdapter", [groupMessage.ToString(), unionID]);

    public static void GetGroupRelation(string targetID, string extraJson) => Vantkit.Call(
        $"GetGroupRelation  targetID={targetID} extraJson={extraJson}", "getGroupRelationAdapter", [targetID, extraJson]);

    /// <summary>
    /// The type of the event decides the class for which the JSON is meant.
    /// </summary>
    internal static void OnGroupRet(string json) => Vantkit.Raise(json, GroupRetEvent);
}
