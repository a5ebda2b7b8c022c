using Engine.Graphics;

namespace KX.Core;

/// <summary>The player's account, as the account service returns it at the login.</summary>
internal sealed class PlayerAccount
{
    static PlayerAccount() => Facade.Over += static () => Current = new PlayerAccount();

    /// <summary>The current account; empty before the login.</summary>
    public static PlayerAccount Current { get; private set; } = new();

    /// <summary>The player's id with the publisher.</summary>
    public string OpenId { get; set; } = "";

    public string? Name { get; set; }

    /// <summary>The player's avatar image; null until it is downloaded.</summary>
    public Texture? Picture { get; set; }

    // ---- Ids of the publisher's channels; 0 is none ----------------------------------------------------------

    /// <summary>The id of the publisher's channel through which the player logged in; 0 before the login.</summary>
    public int Channel { get; set; }

    public int RegistrationChannel { get; set; }

    public int InstallationChannel { get; set; }

    /// <summary>The id of the login channel if the player started the game from that channel's game centre; otherwise 0.</summary>
    public int GameCentre { get; set; }
}
