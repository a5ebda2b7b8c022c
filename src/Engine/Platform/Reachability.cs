namespace Engine.Platform;

/// <summary>The type of the network connection. Scripts get the values as numbers.</summary>
public enum Reachability
{
    None = 0,

    /// <summary>A mobile network, which may charge for data.</summary>
    Mobile = 1,

    /// <summary>A cable or Wi-Fi.</summary>
    Local = 2,
}
