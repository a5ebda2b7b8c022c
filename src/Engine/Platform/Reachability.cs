namespace Engine.Platform;

/// <summary>The type of the network connection. The values are stored and sent.</summary>
public enum Reachability
{
    None = 0,

    /// <summary>A mobile network, which may charge for data.</summary>
    Mobile = 1,

    /// <summary>A cable or Wi-Fi.</summary>
    Local = 2,
}
