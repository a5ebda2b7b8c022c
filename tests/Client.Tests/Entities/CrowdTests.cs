/*
 * Lets a swarm of 60 monsters close in on a hero until one attacks, and removes the other 59 from
 * within the attack callback. Since the swarm is being updated at that moment, its collections
 * change under the running loop. The callback leaves the attacker's id in the Lua global struck,
 * which the test polls frame by frame. Exceptions are collected from the log.
 */
using KX;
using KX.Core;
using KX.Entites;

namespace Client.Tests.Entities;

/// <summary>A swarm around the hero, with the configuration of the sample game.</summary>
[Collection(typeof(PackedGames))]
public sealed class CrowdTests(PackedGame packed) : IDisposable
{
    private readonly TemporaryGame game = new(hasManagerObject: false);

    public void Dispose() => game.Dispose();

    /// <summary>Scripts may remove other monsters when they are notified of an attack.</summary>
    [Fact]
    public void Removing_all_other_monsters_of_a_swarm_in_an_attack_callback_throws_no_exception()
    {
        packed.Use();
        new GameObject("start").AddComponent<GlobalGenerator>();
        Assert.True(TemporaryGame.RunUntil(static () => Scenes.Get("login") is { IsLoaded: true } && PackedGame.IsSceneReady()));
        var problems = new List<string>();
        void Hear(LogEntry entry)
        {
            if (entry.Level == LogLevel.Exception) problems.Add(entry.Message);
        }

        HeroTransforms.Agent = new GameObject("hero").Transform;
        // The callback is registered before the monsters exist, so no attack is missed. next
        // returns a key and a value, so kind is an entry of the configured swarms. The angle is id
        // in radians, which spreads the monsters over a circle with radius 300 around their home.
        AppFacade.luaManager.DoString("""
            local crowd, _, kind = KX.Messager, next(require('game.combat_config').swarms)
            crowd.AddMeshAnimator(42, function(id)
              struck = id
              for other = 1, 60 do
                if other ~= id then crowd.BroadcastLuaTable(39, { id = other }) end
              end
            end)
            for id = 1, 60 do
              crowd.BroadcastLuaTable(35, {
                id = id, modelId = kind.id, x = math.cos(id) * 300, z = math.sin(id) * 300, w = id, home = Vector3(0, 0, 0), strays = 9,
                warngDis = 30, fightDisMin = 21, fightDisMax = 27, nokSpeed = 2, forwardSpeed = 5, speed = 20, backTimeMin = 6, backTimeMax = 14, backSpeedMin = 2,
                backSpeedMax = 4, wmoveSpeedMin = 8, wmoveSpeedMax = 20, moveTimeMin = 4, moveTimeMax = 15, colliderRatio = 4, blockAngle = 40,
              })
            end
            """);
        Log.Written += Hear;
        Assert.True(TemporaryGame.RunUntil(static () => AppFacade.luaManager.DoString("return struck")![0] is not null));
        // One more frame shows whether the swarm still updates monsters that were removed during
        // the last one.
        GameLoop.RunFrame(0.02);
        Log.Written -= Hear;
        Assert.Empty(problems);
    }
}
