/*
 * Checks that each use of a skill allows one hit on a swarm, even if the second use comes before
 * the first hit.
 */
using GameServer.Fights;

namespace GameServer.Tests;

public sealed class CombatStateTests
{
    [Fact]
    public void Two_uses_of_a_skill_in_quick_succession_can_both_hit_a_swarm()
    {
        var stone = CombatConfig.Load().Skills["skipping_stone"];
        var player = new CombatState();
        player.Use(stone, 0);
        player.Use(stone, 0.5);
        Assert.Equal([true, true, false], [player.TryHitSwarm(stone, 0.6), player.TryHitSwarm(stone, 1.1), player.TryHitSwarm(stone, 1.2)]);
    }
}
