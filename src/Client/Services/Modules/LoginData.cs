namespace KX.Manager;

/// <summary>The account that is logged in, with its token.</summary>
/// <param name="channel">The login service, such as "Guest".</param>
public sealed class LoginData(string openID, string token, int channelID, string channel)
{
    public string openID { get; } = openID;

    public string token { get; } = token;

    public int channelID { get; } = channelID;

    public string channel { get; } = channel;
}
