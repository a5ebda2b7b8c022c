using Google.Protobuf;

namespace GameServer;

/// <summary>
/// The players who see a stationary object, such as a dropped item or a swarm. It notifies them when they come into sight or leave.
/// </summary>
/// <param name="sight">The distance at which the object is visible, in metres.</param>
internal sealed class Observers(World world, Vector2 spot, uint instanceId, float sight)
{
    private readonly HashSet<Entity> all = [];

    public bool Contains(Entity player) => all.Contains(player);

    public bool IsEmpty => all.Count == 0;

    public bool IsVisibleTo(Entity player) => player.InstanceId == instanceId && Vector2.Distance(player.Spot, spot) < sight;

    /// <summary>Updates the set of observers, and sends a message to those who have been added or removed.</summary>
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

    /// <summary>Removes all observers, so that the next update notifies them again.</summary>
    public void Reset() => all.Clear();
}
