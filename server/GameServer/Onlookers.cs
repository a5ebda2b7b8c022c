using Google.Protobuf;

namespace GameServer;

/// <summary>Who sees something that stays where it is.</summary>
/// <param name="sight">How far one sees it.</param>
internal sealed class Onlookers(World world, Vector2 spot, uint realm, float sight)
{
    private readonly HashSet<Being> all = [];

    public bool Contains(Being player) => all.Contains(player);

    public bool IsEmpty => all.Count == 0;

    public bool IsInSightOf(Being player) => player.Realm == realm && Vector2.Distance(player.Spot, spot) < sight;

    /// <summary>Tells those who come into sight of it, and those who go.</summary>
    /// <param name="owner">The only one who may see it; 0 for anybody.</param>
    public void Look(IMessage come, IMessage gone, uint owner = 0)
    {
        all.IntersectWith(world.Players);
        foreach (var player in world.Players)
        {
            bool sees = (owner == 0 || owner == player.Id) && IsInSightOf(player);
            if (sees && all.Add(player)) player.Player!.Send(come);
            else if (!sees && all.Remove(player)) player.Player!.Send(gone);
        }
    }

    public void Tell(IMessage message)
    {
        if (all.Count == 0) return;
        var packet = new Packet(message);
        foreach (var player in world.Players.Where(all.Contains)) player.Player!.Send(packet);
    }

    /// <summary>Whoever looks next sees it for the first time.</summary>
    public void Forget() => all.Clear();
}
