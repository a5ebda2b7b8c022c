/*
 * Adds the friend list to VantkitBaseRet; QuereyFriendEvent of VantkitFriend delivers it.
 */
namespace Nimbrel.Vantkit;

/// <summary>The player's friends.</summary>
public class VantkitFriendRet : VantkitBaseRet
{
    [Wire("lists")] public List<VantkitPersonInfo>? FriendInfoList { get; set; }
}
