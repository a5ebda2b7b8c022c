using GameServer.Fights;
using GameServer.Messages;

namespace GameServer;

/// <summary>Somebody in the world: a player or a creature.</summary>
/// <param name="player">Whose game decides where the being goes; null for a creature.</param>
internal sealed class Being(Character character, Session? player = null)
{
    /// <summary>What a player does and sees is on its way for a while, in seconds.</summary>
    public const float Patience = 0.25f;

    /// <summary>What others see of it.</summary>
    public Character Character => character;

    public uint Id => character.Id;

    public Session? Player => player;

    /// <summary>Those who see it, and are seen. Creatures don't look at each other.</summary>
    public HashSet<Being> Near { get; } = [];

    /// <summary>Only those in the same realm can see each other. 0 is the valley; in any other there is one player alone.</summary>
    public uint Realm { get; set; }

    /// <summary>Where it has left the valley; null until then.</summary>
    public Place? Left { get; set; }

    /// <summary>Until then nobody harms it: it has just been helped up, and may still stand in what felled it.</summary>
    public double SparedUntil { get; set; }

    /// <summary>Whether the client of a defeated player may still report where he came to lie: it was ahead of the server.</summary>
    public bool MayReportDefeat { get; set; }

    /// <summary>Where it comes to when it has given up; null for the green.</summary>
    public Place? Refuge { get; set; }

    /// <summary>What goes on with it for a while. It ends with the being.</summary>
    public List<Fights.Buff> Buffs { get; } = [];

    public Fighter Fighter { get; } = player?.Guest?.Fighter ?? new();

    /// <summary>What is the player's; only beings of players have it.</summary>
    public Guest Guest { get; } = player?.Guest!;

    /// <summary>Where it is on a map. How high does not count in a fight.</summary>
    public Vector2 Spot => character.Place.Spot;

    /// <summary>How far a player gets before the server hears of it.</summary>
    public float Slack => player is null ? 0 : character.Speed * Patience;

    public float DistanceTo(Being other) => Vector2.Distance(Spot, other.Spot);

    /// <summary>Whether it can do something at a spot now: it stands, is in that realm, and near enough.</summary>
    public bool CanReach(Vector2 spot, float distance, uint realm = 0) => !character.IsDown && Realm == realm && Vector2.Distance(Spot, spot) <= distance + Slack;
}
