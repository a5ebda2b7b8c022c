using GameServer.Messages;
using Google.Protobuf;

namespace GameServer;

/// <summary>All entities of the world and their areas of interest. Sends what an entity does to the players who see it.</summary>
/// <param name="sight">The radius of the area of interest, in metres.</param>
internal sealed class World(float sight)
{
    /// <summary>
    /// The factor on the radius for entities that are already visible: without this hysteresis, they would appear and disappear at its
    /// edge.
    /// </summary>
    private const float KeptInSight = 1.1f;

    private readonly List<Being> beings = [];
    private uint lastId;

    /// <summary>The time in seconds since the start of the world.</summary>
    public double Now { get; set; }

    public IReadOnlyList<Being> Beings => beings;

    public IEnumerable<Being> Players => beings.Where(static being => being.Player is not null);

    /// <summary>Returns a new id for an entity, an item or an instance.</summary>
    public uint CreateId() => ++lastId;

    /// <summary>Adds an entity to the world and to the areas of interest. A player's client has to be sent the entities nearby.</summary>
    public void Add(Being being)
    {
        being.Near.UnionWith(beings.Where(other => IsInSight(being, other)));
        foreach (var other in being.Near) Show(being, other);
        beings.Add(being);
    }

    public void Remove(Being being)
    {
        HideFromAll(being);
        beings.Remove(being);
    }

    /// <summary>Moves an entity to a private instance. Its client is not notified of the entities that it no longer sees.</summary>
    public void TakeAway(Being being)
    {
        HideFromAll(being);
        being.Realm = CreateId();
    }

    /// <summary>Moves an entity and updates the areas of interest.</summary>
    public void Put(Being being, Place place)
    {
        being.Character.Place = place;
        foreach (var other in beings)
        {
            bool isInSight = IsInSight(being, other);
            if (isInSight == being.Near.Contains(other)) continue;
            Action<Being, Being> change = isInSight ? Show : Hide;
            change(being, other);
            change(other, being);
        }
    }

    // ---- Broadcasts ------------------------------------------------------------------------------------------

    /// <summary>Sends a message to all players.</summary>
    public void Tell(IMessage message) => Tell(beings, message);

    /// <summary>Sends a message to all players who see an entity.</summary>
    public static void TellOthers(Being being, IMessage message) => Tell(being.Near, message);

    /// <summary>Sends a message to all players who see an entity, and to its own player.</summary>
    public static void TellAround(Being being, IMessage message) => Tell(being.Near.Append(being), message);

    private static void Tell(IEnumerable<Being> beings, IMessage message)
    {
        Packet? packet = null;
        foreach (var being in beings) being.Player?.Send(packet ??= new Packet(message));
    }

    // ---- Areas of interest -----------------------------------------------------------------------------------

    private static void Show(Being being, Being viewer)
    {
        viewer.Near.Add(being);
        viewer.Player?.Send(new Appear { Character = being.Character });
    }

    private static void Hide(Being being, Being viewer)
    {
        viewer.Near.Remove(being);
        viewer.Player?.Send(new Leave { Character = being.Id });
    }

    private static void HideFromAll(Being being)
    {
        foreach (var other in being.Near) Hide(being, other);
        being.Near.Clear();
    }

    private bool IsInSight(Being being, Being other) =>
        being != other && being.Realm == other.Realm && (being.Player ?? other.Player) is not null
        && being.Character.Place.DistanceTo(other.Character.Place) < sight * (being.Near.Contains(other) ? KeptInSight : 1);
}
