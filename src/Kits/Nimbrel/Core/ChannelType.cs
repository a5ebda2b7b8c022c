namespace Nimbrel;

/// <summary>The login channels, with the ids of the cloud kit.</summary>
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
