namespace KX.Manager;

/// <summary>Who is logged in, with the proof of it.</summary>
public sealed class LoginData(string openID, string token, int channelID, string channel)
{
    public string openID { get; } = openID;

    public string token { get; } = token;

    public int channelID { get; } = channelID;

    public string channel { get; } = channel;
}
