using GameServer.Messages;

namespace GameServer.Evenings;

/// <summary>The lanterns of the valley: who stands at one lights it, unless a creature is too near, and for a while no creature comes back to it.</summary>
internal sealed class Lanterns(World world, EveningNumbers evening, float hand)
{
    private readonly SortedSet<uint> burning = [];

    /// <summary>Whether the door of the vaults stands open for them.</summary>
    public bool DoOpenVaults => burning.Count >= evening.Opens;

    public Lit News => new() { Lights = { burning } };

    public void Light(Being by, uint id)
    {
        if (evening.Lanterns.FirstOrDefault(lantern => lantern.Id == id) is not { } lantern || !by.CanReach(lantern.Spot, hand)) return;
        if (by.Near.Any(IsInTheWay) || !burning.Add(id)) return;
        world.Tell(News);

        bool IsInTheWay(Being other) => other.Player is null && !other.Character.IsDown && Vector2.Distance(other.Spot, lantern.Spot) < evening.Calm;
    }

    public void PutOut()
    {
        burning.Clear();
        world.Tell(News);
    }

    /// <summary>Whether a place lies in the light of one that burns.</summary>
    public bool Keep(Vector2 spot) => evening.Lanterns.Any(lantern => burning.Contains(lantern.Id) && Vector2.Distance(lantern.Spot, spot) < evening.Keeps);
}
