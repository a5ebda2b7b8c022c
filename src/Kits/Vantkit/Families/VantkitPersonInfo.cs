/*
 * Holds the profile fields shared by friends and nearby players: VantkitFriendRet lists this class
 * itself, and VantkitLBSPersonInfo derives from it, so a change here affects both answers.
 */
namespace Nimbrel.Vantkit;

/// <summary>Another player's profile on a login channel.</summary>
public class VantkitPersonInfo : JsonSerializable
{
    [Wire("openid")] public string? Openid { get; set; }

    [Wire("user_name")] public string? UserName { get; set; }

    [Wire("gender")] public int Gender { get; set; }

    [Wire("picture_url")] public string? PictureUrl { get; set; }

    [Wire("country")] public string? Country { get; set; }

    [Wire("province")] public string? Province { get; set; }

    [Wire("city")] public string? City { get; set; }

    [Wire("language")] public string? Language { get; set; }
}
