using GameServer.Land;
using GameServer.Messages;

namespace GameServer.Creatures;

/// <summary>Updates the AI of all creatures.</summary>
internal sealed class Wildlife
{
    /// <summary>Seconds between two updates.</summary>
    public const float Step = 0.1f;

    /// <summary>The boss of the vaults, by the name in the configuration.</summary>
    public const string Keeper = "keeper";

    private readonly Surroundings valley;
    private readonly List<Creature> creatures;
    private double nextStep;

    public Wildlife(Surroundings valley)
    {
        this.valley = valley;
        creatures =
        [
            .. from kind in valley.Numbers.Creatures.Values
               from home in kind.Homes
               select new Creature(valley, kind, new Place { X = home[0], Z = home[1] }),
        ];
    }

    public void Update()
    {
        if (valley.World.Now < nextStep) return;
        nextStep = Math.Max(nextStep + Step, valley.World.Now);
        foreach (var creature in creatures) creature.Think();
        creatures.RemoveAll(static creature => creature.IsOver);
    }

    /// <summary>Spawns the boss of the vaults in a player's private instance.</summary>
    public void AddKeeper(uint realm, Place place, Action fell)
    {
        var keeper = new Creature(valley with { Ground = Ground.Level }, valley.Numbers.Creatures[Keeper], place, realm);
        keeper.Fell += fell;
        creatures.Add(keeper);
    }
}
