using Google.Protobuf;

namespace GameServer;

/// <summary>
/// The players who see a stationary object, such as a dropped item or a swarm. They receive a message when it comes into sight or leaves
/// it.
/// </summary>
/// <param name="sight">The distance at which the object is visible, in metres.</param>
internal sealed class Observers(World world, Vector2 spot, uint instanceId, float sight)
{
    private readonly HashSet<Entity> all = [];

    public bool Contains(Entity player) => all.Contains(player);

    public bool IsEmpty => all.Count == 0;

    public bool IsVisibleTo(Entity player) => player.InstanceId == instanceId && Vector2.Distance(player.Spot, spot) < sight;

    /// <summary>
    /// Updates the set of observers: sends <paramref name="come"/> to those who are added, and <paramref name="gone"/> to those who are
    /// removed.
    /// </summary>
    /// <param name="owner">The id of the only entity that may see the object; 0 for all.</param>
    public void Update(IMessage come, IMessage gone, uint owner = 0)
    {
        all.IntersectWith(world.Players);
        foreach (var player in world.Players)
        {
            bool sees = (owner == 0 || owner == player.Id) && IsVisibleTo(player);
            if (sees && all.Add(player)) player.Session!.Send(come);
            else if (!sees && all.Remove(player)) player.Session!.Send(gone);
        }
    }

    public void Send(IMessage message)
    {
        if (all.Count == 0) return;
        var packet = new Packet(message);
        foreach (var player in world.Players.Where(all.Contains)) player.Session!.Send(packet);
    }

    /// <summary>Removes all observers without a message, so that the next update sends them the observed object again.</summary>
    public void Reset() => all.Clear();
}
