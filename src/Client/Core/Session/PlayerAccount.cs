using Engine.Graphics;

namespace KX.Core;

/// <summary>Who plays, as the account service tells at the log-in.</summary>
internal sealed class PlayerAccount
{
    static PlayerAccount() => Facade.Over += static () => Current = new PlayerAccount();

    /// <summary>Empty until somebody is logged in.</summary>
    public static PlayerAccount Current { get; private set; } = new();

    /// <summary>The player's number with the publisher.</summary>
    public string OpenId { get; set; } = "";

    public string? Name { get; set; }

    /// <summary>The picture that the player goes by there, once it is fetched.</summary>
    public Texture? Picture { get; set; }

    // ---- The publisher's channels, by their numbers; 0 is none -----------------------------------------------

    /// <summary>Through which the player is logged in. It decides about the part of the servers that he gets.</summary>
    public int Channel { get; set; }

    public int RegistrationChannel { get; set; }

    public int InstallationChannel { get; set; }

    /// <summary>The one whose game centre opened the game.</summary>
    public int GameCentre { get; set; }
}
