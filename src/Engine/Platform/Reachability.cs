namespace Engine.Platform;

/// <summary>Which way leads to the network. The numbers are stored and sent.</summary>
public enum Reachability
{
    None = 0,

    /// <summary>Through a provider that may charge for it.</summary>
    Mobile = 1,

    /// <summary>Through a cable or a local radio network.</summary>
    Local = 2,
}
