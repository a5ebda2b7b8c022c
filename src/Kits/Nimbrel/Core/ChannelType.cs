namespace Nimbrel;

/// <summary>The ways to log in, by the numbers of the cloud kit.</summary>
public enum ChannelType
{
    None,
    Mirrin,
    Zoffa,
    Guest,
    Facebook,
    GameCenter,
    GooglePlay,
}
