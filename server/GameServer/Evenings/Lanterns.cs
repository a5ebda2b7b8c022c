using GameServer.Messages;

namespace GameServer.Evenings;

/// <summary>The lanterns of the valley. Players can light them if no creature is near. Creatures don't respawn near a burning one.</summary>
/// <param name="interactionRange">The distance from which players can light a lantern, in metres.</param>
internal sealed class Lanterns(World world, EveningConfig evening, float interactionRange)
{
    private readonly SortedSet<uint> burning = [];

    /// <summary>Whether enough lanterns burn to open the door of the vaults.</summary>
    public bool AreVaultsOpen => burning.Count >= evening.LanternsToOpen;

    public Lit StateMessage => new() { Lights = { burning } };

    public void Light(Entity by, uint id)
    {
        if (evening.Lanterns.FirstOrDefault(lantern => lantern.Id == id) is not { } lantern || !by.CanReach(lantern.Spot, interactionRange)) return;
        if (by.VisibleEntities.Any(IsInTheWay) || !burning.Add(id)) return;
        world.Broadcast(StateMessage);

        bool IsInTheWay(Entity other) => other.Session is null && !other.Character.IsDown && Vector2.Distance(other.Spot, lantern.Spot) < evening.CreatureDistance;
    }

    public void ExtinguishAll()
    {
        burning.Clear();
        world.Broadcast(StateMessage);
    }

    /// <summary>Whether a burning lantern keeps creatures from respawning at a position.</summary>
    public bool IsProtected(Vector2 spot) => evening.Lanterns.Any(lantern => burning.Contains(lantern.Id) && Vector2.Distance(lantern.Spot, spot) < evening.ProtectedRadius);
}
