/*
 * Holds the account data of a login on top of VantkitBaseRet. VantkitLogin delivers it through
 * LoginRetEvent and ConnectRetEvent, and also returns it directly from its Get methods, where null
 * means that there is none.
 */
namespace Nimbrel.Vantkit;

/// <summary>The result of a login: the player's account, channel and token.</summary>
public class VantkitLoginRet : VantkitBaseRet
{
    [Wire("openid")] public string? OpenId { get; set; }

    [Wire("token")] public string? Token { get; set; }

    [Wire("token_expire_time")] public long TokenExpire { get; set; }

    [Wire("first")] public int FirstLogin { get; set; }

    [Wire("reg_channel_dis")] public string? RegChannelDis { get; set; }

    [Wire("user_name")] public string? UserName { get; set; }

    [Wire("gender")] public int Gender { get; set; }

    [Wire("birthdate")] public string? Birthdate { get; set; }

    [Wire("picture_url")] public string? PictureUrl { get; set; }

    [Wire("pf")] public string? Pf { get; set; }

    [Wire("pfKey")] public string? PfKey { get; set; }

    /// <summary>
    /// Filled from "need_name_auth", so going by the wire name, true means that authentication is
    /// needed, not that it is done.
    /// </summary>
    [Wire("need_name_auth")] public bool RealNameAuth { get; set; }

    [Wire("channelid")] public int ChannelId { get; set; }

    [Wire("channel")] public string? Channel { get; set; }

    [Wire("channel_info")] public string? ChannelInfo { get; set; }

    [Wire("confirm_code")] public string? ConfirmCode { get; set; }

    [Wire("confirm_code_expire_time")] public long ConfirmCodeExpireTime { get; set; }

    /// <summary>
    /// Plain text despite the name, so a caller that wants single entries has to parse it.
    /// </summary>
    [Wire("bind_list")] public string? BindList { get; set; }
}
