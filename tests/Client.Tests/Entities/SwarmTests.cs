/*
 * Checks how swarm monsters rise, charge, retreat and get removed, driven from Lua by numbered
 * messages. The constructor starts the game up to its login scene, places a hero object at the
 * origin and defines the global functions that the tests' scripts use. Message 35 spawns a
 * monster, 37 hits it and 39 removes it; callbacks registered under 36 and 42 report new monsters
 * and attacks. A test registers its callbacks, spawns monsters and then runs frames.
 */
using Engine.Physics;
using KX;
using KX.Const;
using KX.Core;
using KX.Entites;

namespace Client.Tests.Entities;

/// <summary>A swarm of the sample game's creatures around the hero. The tests configure its behaviour themselves.</summary>
[Collection(typeof(PackedGames))]
public sealed class SwarmTests : IDisposable
{
    private readonly TemporaryGame game = new(hasManagerObject: false);

    public SwarmTests(PackedGame packed)
    {
        packed.Use();
        new GameObject("start").AddComponent<GlobalGenerator>();
        Assert.True(TemporaryGame.RunUntil(static () => Scenes.Get("login") is { IsLoaded: true } && PackedGame.IsSceneReady()));
        // Stands in the origin, so a monster's distance to the hero is its distance to x = 0, z =
        // 0.
        HeroTransforms.Agent = new GameObject("hero").Transform;
        // The message takes positions in hundredths: spawn(1, 20, 0) sends x = 2000. The model is
        // that of whichever swarm entry the table yields first.
        AppFacade.luaManager.DoString("""
            swarm = KX.Messager
            local _, kind = next(require('game.combat_config').swarms)
            function spawn(id, x, z)
              swarm.BroadcastLuaTable(35, {
                id = id, modelId = kind.id, x = x * 100, z = z * 100, w = id,
                warngDis = 30, fightDisMin = 21, fightDisMax = 27, nokSpeed = 2, forwardSpeed = 5, speed = 20, backTimeMin = 6, backTimeMax = 14, backSpeedMin = 2,
                backSpeedMax = 4, wmoveSpeedMin = 8, wmoveSpeedMax = 20, moveTimeMin = 4, moveTimeMax = 15, colliderRatio = 10, blockAngle = 40,
              })
            end
            """);
    }

    public void Dispose() => game.Dispose();

    /// <summary>Scripts may remove other monsters when they are notified of an attack.</summary>
    [Fact]
    public void Removing_all_other_monsters_of_a_swarm_in_an_attack_callback_throws_no_exception()
    {
        var problems = new List<string>();
        // Exceptions are looked for in the log, since those raised during a frame need not reach
        // the test.
        void Hear(LogEntry entry)
        {
            if (entry.Level == LogLevel.Exception) problems.Add(entry.Message);
        }

        // The first monster that attacks removes the other 59 from within its callback, while the
        // swarm is still being updated.
        AppFacade.luaManager.DoString("""
            swarm.AddMeshAnimator(42, function(id)
              struck = id
              for other = 1, 60 do
                if other ~= id then swarm.BroadcastLuaTable(39, { id = other }) end
              end
            end)
            for id = 1, 60 do spawn(id, math.cos(id) * 3, math.sin(id) * 3) end
            """);
        Log.Written += Hear;
        Assert.True(TemporaryGame.RunUntil(static () => AppFacade.luaManager.DoString("return struck")![0] is not null));
        // One more frame, so that the swarm is also updated after the removal.
        GameLoop.RunFrame(0.02);
        // The event is static and would otherwise keep this handler for later tests.
        Log.Written -= Hear;
        Assert.Empty(problems);
    }

    /// <summary>The frames are shorter than the fixed steps in which the swarm is simulated.</summary>
    [Fact]
    public void A_swarm_monster_rises_runs_evenly_and_goes_on_running_after_a_hit()
    {
        // The callback has to be registered before the spawn, because the spawn message itself
        // triggers it: the next statement already reads the object.
        AppFacade.luaManager.DoString("swarm.AddLuaMowData(36, function(news) runner = news.obj end) spawn(1, 20, 0)");
        var monster = ((GameObject)AppFacade.luaManager.DoString("return runner")![0]!).GetComponent<MAnimator>()!;
        Assert.Equal("spawn", monster.Playing);
        Run(2);
        float before = monster.Transform.Position.X;
        for (int i = 0; i < 20; i++)
        {
            GameLoop.RunFrame(0.005);
            // At a forwardSpeed of 5, a frame of 0.005 s covers 0.025 m. It comes from x = 20
            // towards the origin, so x decreases. Moving only in the fixed steps would leave some
            // frames without any motion.
            Assert.InRange(before - monster.Transform.Position.X, 0.02f, 0.03f);
            before = monster.Transform.Position.X;
        }

        AppFacade.luaManager.DoString("swarm.BroadcastLuaTable(37, { id = 1, skillId = 1 })");
        Assert.Equal("hit", monster.Playing);
        Run(0.6f);
        Assert.Equal("run", monster.Playing);

        static void Run(float seconds)
        {
            for (float time = 0; time < seconds; time += 0.02f) GameLoop.RunFrame(0.02);
        }
    }

    /// <summary>In a dense swarm, the monsters get into each other's way all the time.</summary>
    [Fact]
    public void Monsters_of_a_dense_swarm_move_as_their_animations_show()
    {
        // The angle grows by 2.4 radians and the radius with the square root of the id. This fills
        // a disc of 10 m evenly, with about 3 square metres for each monster.
        AppFacade.luaManager.DoString("""
            members = {}
            swarm.AddLuaMowData(36, function(news) members[news.id] = news.obj end)
            for id = 1, 100 do spawn(id, math.cos(id * 2.4) * math.sqrt(id), math.sin(id * 2.4) * math.sqrt(id)) end
            """);
        var animators = Enumerable.Range(1, 100).Select(static id => ((GameObject)AppFacade.luaManager.DoString($"return members[{id}]")![0]!).GetComponent<MAnimator>()!).ToArray();
        // Five seconds to rise and close in before counting starts.
        for (int i = 0; i < 250; i++) GameLoop.RunFrame(0.02);
        int contradictions = 0;
        for (int i = 0; i < 200; i++)
        {
            var before = Array.ConvertAll(animators, static animator => animator.Transform.Position);
            GameLoop.RunFrame(0.02);
            for (int n = 0; n < animators.Length; n++)
            {
                // The velocity in metres per second, from the positions before and after the
                // frame.
                var (model, way) = (animators[n].Transform, (animators[n].Transform.Position - before[n]) / 0.02f);
                // "walk" is the step back, so its motion must point against the model's forward
                // direction. Animations without a direction allow a drift of up to 0.5 m/s.
                bool fits = animators[n].Playing switch
                {
                    "run" => Vector3.Dot(way, model.Forward) > 0,
                    "walk" => Vector3.Dot(way, model.Forward) < 0,
                    "right" => Vector3.Dot(way, model.Right) > 0,
                    "left" => Vector3.Dot(way, model.Right) < 0,
                    _ => way.Length() < 0.5f,
                };
                if (!fits) contradictions++;
            }
        }

        // On average, up to 4 of the 100 monsters may contradict their animation in a frame.
        Assert.InRange(contradictions / 200f, 0, 4);
    }

    [Fact]
    public void Swarm_monsters_stop_at_walls_when_they_charge_at_the_hero_and_when_they_step_back()
    {
        // One wall stands between the hero and the chargers, the other behind the retreating ones.
        // Both are too large to be passed.
        foreach (float x in (float[])[-4, 1.5f])
        {
            var wall = new GameObject("wall") { Layer = LayerDefine.LAYER_DYNAMIC_WALL };
            wall.Transform.Position = new Vector3(x, 0, 0);
            wall.AddComponent<BoxCollider>().Size = new Vector3(0.1f, 400, 400);
        }

        // Ids up to 30 start 0.7 m from the hero's x and have to step back towards the wall at
        // 1.5. The others start between x = -6.2 and -12 and charge at the wall at -4.
        AppFacade.luaManager.DoString("""
            charging, retreating = {}, {}
            swarm.AddLuaMowData(36, function(news) (news.id > 30 and charging or retreating)[news.id] = news.obj end)
            for id = 1, 30 do
              spawn(id, 0.7, id / 10 - 1.5)
              spawn(id + 30, -6 - id / 5, id / 10 - 1.5)
            end
            """);
        for (int i = 0; i < 250; i++) GameLoop.RunFrame(0.02);
        // Finds the largest x of each group, that of the monster closest to or furthest through
        // its wall. An empty group gives -100 and fails the test.
        object?[] nearest = AppFacade.luaManager.DoString("""
            local function most(members)
              local found = -100
              for _, member in pairs(members) do found = math.max(found, member.Transform.Position.X) end
              return found
            end
            return most(charging), most(retreating)
            """)!;
        // The lower limit shows that they did charge, as the nearest began at -6.2; the upper one
        // that none came through.
        Assert.InRange(Convert.ToSingle(nearest[0], null), -5, -4);
        Assert.InRange(Convert.ToSingle(nearest[1], null), 0.7f, 1.5f);
    }
}
