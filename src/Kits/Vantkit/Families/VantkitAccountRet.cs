/*
 * Carries the answer about a channel-managed account as typed properties on top of VantkitBaseRet,
 * each tied to its JSON name by Wire.
 */
namespace Nimbrel.Vantkit;

/// <summary>An answer about an account that a login channel manages itself.</summary>
public class VantkitAccountRet : VantkitBaseRet
{
    [Wire("channelID")] public int ChannelID { get; set; }

    [Wire("channel")] public string? Channel { get; set; }

    [Wire("seq")] public string? SeqID { get; set; }

    [Wire("user_name")] public string? Username { get; set; }

    [Wire("uid")] public string? Uid { get; set; }

    [Wire("token")] public string? Token { get; set; }

    /// <summary>
    /// Text read from "expiretime", without an underscore; VerifyCodeExpireTime reads "expire_time"
    /// as an int, so the two wire names must not be mixed up.
    /// </summary>
    [Wire("expiretime")] public string? Expiretime { get; set; }

    [Wire("is_register")] public int IsRegister { get; set; }

    [Wire("isset_pwd")] public int IsSetPassword { get; set; }

    [Wire("is_receive_email")] public int IsReceiveEmail { get; set; }

    [Wire("expire_time")] public int VerifyCodeExpireTime { get; set; }
}
