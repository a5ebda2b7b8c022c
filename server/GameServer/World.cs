using GameServer.Messages;
using Google.Protobuf;

namespace GameServer;

/// <summary>Who is in the world, and who sees whom. Everybody is told what those near them do.</summary>
/// <param name="sight">How far one sees.</param>
internal sealed class World(float sight)
{
    /// <summary>Whoever is in sight stays there for a few more steps, or they would come and go at its edge.</summary>
    private const float KeptInSight = 1.1f;

    private readonly List<Being> beings = [];
    private uint lastId;

    /// <summary>The time in seconds since the world began.</summary>
    public double Now { get; set; }

    public IReadOnlyList<Being> Beings => beings;

    public IEnumerable<Being> Players => beings.Where(static being => being.Player is not null);

    /// <summary>A number for somebody or something new.</summary>
    public uint CreateId() => ++lastId;

    /// <summary>Lets a being see those near it, and them see it. A player has to be told whom.</summary>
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

    /// <summary>Takes a being to a realm of its own. It is not told whom it leaves behind.</summary>
    public void TakeAway(Being being)
    {
        HideFromAll(being);
        being.Realm = CreateId();
    }

    /// <summary>Puts a being somewhere else, where others may come into its sight.</summary>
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

    // ---- News ------------------------------------------------------------------------------------------------

    /// <summary>Tells all players, wherever they are.</summary>
    public void Tell(IMessage message) => Tell(beings, message);

    /// <summary>Tells those who see a being.</summary>
    public static void TellOthers(Being being, IMessage message) => Tell(being.Near, message);

    /// <summary>Tells those who see a being, and itself.</summary>
    public static void TellAround(Being being, IMessage message) => Tell(being.Near.Append(being), message);

    private static void Tell(IEnumerable<Being> beings, IMessage message)
    {
        Packet? packet = null;
        foreach (var being in beings) being.Player?.Send(packet ??= new Packet(message));
    }

    // ---- Sight -----------------------------------------------------------------------------------------------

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
