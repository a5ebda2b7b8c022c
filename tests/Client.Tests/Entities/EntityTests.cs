/*
 * Tests entities, their states and their removal with small templates and a Lua base class instead
 * of the sample game. The constructor adds the managers, defines the Lua functions and registers a
 * template for each kind, in this order, since the later steps use the earlier ones. Make then
 * runs the Lua function make, which has EntityManager create the entity and returns what
 * registerActor stored in the table. Callbacks from C# to Lua are written to the Lua list heard,
 * which Heard reads back as one string. Destruction takes effect in a frame, so tests run
 * GameLoop.RunFrame before they check it.
 */
using Addons.Pooling;
using Engine.Graphics;
using Engine.Rendering;
using KX;
using KX.Core;
using KX.Entites;
using KX.Game;
using KX.Manager;
using Scripting;

namespace Client.Tests.Entities;

public sealed class EntityTests : IDisposable
{
    private readonly TemporaryGame game = new();

    public EntityTests()
    {
        AddManagers(game);
        // File and Manager name classes that are no entities, for the test of what scripts may
        // create. A callback made by hear drops self and records its name with the first argument,
        // for example "onSkillEnd true". Tables given to make inherit these callbacks from Base,
        // and checkCanMoveBreakSkill answers with the field breaks of the table.
        AppFacade.luaManager.DoString("""
            EntityConfig = { entityTypes = {
              Player = "KX.Entites.EntityPlayer", MainPlayer = "KX.Entites.EntityMainPlayer", Monster = "KX.Entites.EntityMonster",
              Creation3 = "KX.Entites.CombatEntity", File = "System.IO.File", Manager = "KX.Manager.EntityManager",
            } }
            heard = {}
            local function hear(name) return function(_, ...) heard[#heard + 1] = table.concat({ name, tostring((...)) }, " ") end end
            Base = { onSkillEnd = hear "onSkillEnd", doMoveStart = hear "doMoveStart", checkCanMoveBreakSkill = function(self) return self.breaks end }
            Base.__index = Base
            function Base:registerActor(entity) self.entity = entity end
            function make(kind, body) KX.AppFacade.entityManager:CreateEntity(kind, setmetatable(body, Base)) return body.entity end
            """);
        foreach (string kind in new[] { "Player", "MainPlayer", "Monster", "Creation3" }) AddTemplate(kind);
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void An_entity_is_initialized_from_its_Lua_table()
    {
        var entity = Make("Player", "{ id = 17, position = { 3, 1, 4, 90 }, modelScale = 2 }");
        Assert.IsType<EntityPlayer>(entity);
        // The entity's own transform stays at the origin. Position and scale go to positionAgent,
        // and the fourth number of the position is the direction.
        Assert.Equal(("17", 17L, default), (entity.GameObject.Name, entity.id, entity.Transform.Position));
        Assert.Equal(new Vector4(3, 1, 4, 90), entity.GetCurrentPosition(), (a, b) => Vector4.Distance(a, b) < 0.001f);
        Assert.Equal(2, entity.positionAgent!.LocalScale.Y);
        Assert.True(entity.modelView && entity.skeletonView && entity.shaderView && entity.effectView && entity.audioView && entity.motorView);
        Assert.Equal((17L, entity), (entity.modelView.entityId, entity.modelView.entity));
    }

    [Fact]
    public void The_transform_positionRoot_follows_the_position_of_its_entity()
    {
        var entity = Make("Player", "{ id = 17 }");
        entity.positionAgent!.Position = new Vector3(5, 0, 5);
        // positionRoot catches up during a frame, not at the moment positionAgent is moved.
        GameLoop.RunFrame(0.02);
        Assert.Equal(new Vector3(5, 0, 5), entity.positionRoot!.Position);
    }

    [Fact]
    public void Reading_a_Lua_field_of_a_destroyed_entity_returns_the_given_default()
    {
        var entity = Make("Player", "{ id = 17, name = 'Ada' }");
        entity.OnDestroyEntity();
        GameLoop.RunFrame(0.02);
        Assert.False(entity);
        // The table still says Ada, but an entity that is gone must not answer from it.
        Assert.Equal("all right", entity.GetField("name", "all right"));
    }

    /// <summary>
    /// The kind alone doesn't select the class: isMainPlayer turns a Player into a MainPlayer, and
    /// creationType 3 turns Creation into Creation3. File and Manager are listed in entityTypes but
    /// refused, and Nobody isn't listed. In these cases registerActor isn't called, so make returns
    /// nil.
    /// </summary>
    [Theory]
    [InlineData("Player", "isMainPlayer = true", typeof(EntityMainPlayer))]
    [InlineData("Creation", "creationType = 3", typeof(CombatEntity))]
    [InlineData("File", "", null)]
    [InlineData("Manager", "", null)]
    [InlineData("Nobody", "", null)]
    public void Scripts_can_only_create_instances_of_entity_classes(string kind, string fields, Type? expected) =>
        Assert.Equal(expected, AppFacade.luaManager.DoString($"return make('{kind}', {{ id = 1, {fields} }})")![0]?.GetType());

    /// <param name="answers">
    /// The result for each requested state, from INIT to DEAD: y if it is entered, n if it is refused, s if the scripts decide whether it
    /// interrupts the skill.
    /// </param>
    [Theory]
    [InlineData(ENTITY_STATE.INIT, "yyyyyyyyy")]
    [InlineData(ENTITY_STATE.IDLE, "yyyyyyyyy")]
    [InlineData(ENTITY_STATE.LOCKED, "yyynnnyny")]
    [InlineData(ENTITY_STATE.STICK_MOVE, "yyyynyyyy")]
    [InlineData(ENTITY_STATE.CLICK_MOVE, "yyyyyyyyy")]
    [InlineData(ENTITY_STATE.NAVI_MOVE, "yyyyyyyyy")]
    [InlineData(ENTITY_STATE.SKILL, "yyysssyyy")]
    [InlineData(ENTITY_STATE.CHASE, "yyyyyyyyy")]
    [InlineData(ENTITY_STATE.DEAD, "nynnnnnny")]
    public void An_entity_state_allows_only_certain_transitions(ENTITY_STATE from, string answers)
    {
        for (int i = 0; i < answers.Length; i++)
        {
            foreach (bool breaks in (ReadOnlySpan<bool>)[false, true])
            {
                // The position in the string is the numeric value of the requested state, so the
                // strings have to follow the order of the enum.
                var next = (ENTITY_STATE)i;
                // A fresh entity for each combination keeps the state reached by one transition
                // from influencing the next.
                var entity = Make("Monster", $"{{ id = 1, breaks = {(breaks ? "true" : "false")} }}");
                Assert.True(entity.ChangeState(from));
                // ChangeState returns false only for n. For s it returns true even if the scripts
                // object and the state stays the same.
                Assert.Equal(answers[i] != 'n', entity.ChangeState(next));
                // For example, the fourth answer for SKILL is s. With breaks = false the entity
                // remains in SKILL, with breaks = true it enters the requested state.
                bool changes = answers[i] == 'y' || (answers[i] == 's' && breaks);
                Assert.Equal(changes ? next : from, entity.State);
                entity.OnDestroyEntity();
            }
        }
    }

    [Fact]
    public void Scripts_are_notified_of_the_end_of_a_skill()
    {
        var entity = Make("Monster", "{ id = 1 }");
        entity.EnterSkillState();
        // Entering the skill calls none of the recorded callbacks, so the entry found below comes
        // from OnSkillEnd.
        Assert.Equal("", Heard());
        entity.OnSkillEnd();
        Assert.Equal((ENTITY_STATE.IDLE, "onSkillEnd true"), (entity.State, Heard()));
    }

    [Fact]
    public void A_removed_creature_is_hidden_and_calls_no_scripts_until_it_is_destroyed_after_its_delay()
    {
        var entity = Make("Monster", "{ id = 1, delayDestruction = 100 }");
        entity.UpdateEntityDeadState(true);
        entity.OnDestroyEntity();
        // A second removal during the delay must neither fail nor destroy the entity early.
        entity.OnDestroyEntity();
        GameLoop.RunFrame(0.05);
        // The delay of 100 is in milliseconds: after 0.05 s the entity still exists but is scaled
        // to zero, and after 0.15 s in total it is gone.
        Assert.Equal((true, default), ((bool)entity, entity.positionAgent!.LocalScale));

        // For the scripts it has been removed.
        entity.UpdateEntityDeadState(false);
        entity.EnterSkillState();
        entity.OnSkillEnd();
        Assert.Equal("", Heard());
        GameLoop.RunFrame(0.1);
        Assert.False(entity);
    }

    [Fact]
    public void A_creature_deactivated_after_its_defeat_dissolves_when_it_is_active_again()
    {
        game.Add<ResourcesManager>();
        game.Add<RenderManager>();
        var entity = Make("Monster", "{ id = 1, delayDie = 1000, dissolveDuration = 0.5 }");
        var skin = new GameObject("skin").AddComponent<MeshRenderer>();
        skin.SharedMaterial = new Material(Shader.Find("Engine/Lit"));
        entity.shaderView!.RegisterRenderer(skin);
        entity.UpdateEntityDeadState(true);
        entity.GameObject.SetActive(false);
        // While the object is inactive the dissolve must not begin, so the cutout stays 0. Once it
        // is active again the effect has to run to its end, which is 1.
        Assert.Equal(0, GoneLater());
        entity.GameObject.SetActive(true);
        Assert.Equal(1, GoneLater());

        // Lets 0.6 s pass in two frames, then advances the RenderManager and reads the cutout from
        // the renderer's own block, not from the shared material. The second call continues where
        // the first one stopped.
        float GoneLater()
        {
            for (int i = 0; i < 2; i++) GameLoop.RunFrame(0.3);
            Facade.GetManager<RenderManager>().Advance(1);
            var shown = new MaterialBlock();
            skin.GetBlock(shown);
            return shown.GetFloat("_DissolveCutout");
        }
    }

    [Fact]
    public void Random_entity_operations_leak_no_objects()
    {
        // The keys of tables are weak, so a body drops out once nothing else refers to it, and
        // count returns the bodies that are still held. live and inherit both take their body from
        // born, so the replaced tables are counted too.
        AppFacade.luaManager.DoString("""
            tables = setmetatable({}, { __mode = "k" })
            function born() local body = setmetatable({ id = 1 }, Base) tables[body] = true return body end
            function live(kind) local body = born() KX.AppFacade.entityManager:CreateEntity(kind, body) return body.entity end
            function inherit(entity) entity:OnInheritEntity(born()) end
            function count() local living = 0 for _ in pairs(tables) do living = living + 1 end return living end
            """);
        // The first entity creates the objects that all share.
        Make("Monster", "{ id = 1 }").OnDestroyEntity();
        GameLoop.RunFrame(0.02);
        int before = CountObjects();
        var known = Live();
        GameLoop.RunFrame(0.02);
        GameLoop.RunFrame(0.02);
        Assert.Equal(before, CountObjects());
        // Both garbage collectors run in turns, because an object freed by one may have held the
        // last reference to an object of the other.
        for (int i = 0; i < 3; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
            GameLoop.RunFrame(0.02);
            AppFacade.luaManager.LuaGC(2);
        }

        // An entity that is still subscribed to an event would be alive. Only the last ones may remain in the free slots of a list.
        Assert.Equal(0L, AppFacade.luaManager.DoString("return count()")![0]);
        Assert.InRange(known.Count(static entity => entity.IsAlive), 0, 40);
    }

    /// <summary>
    /// Must not be inlined: the locals all and one would otherwise belong to the test's own frame
    /// and could keep entities alive during the collection. The caller gets weak references, which
    /// keep nothing alive.
    /// </summary>
    [System.Runtime.CompilerServices.MethodImpl(System.Runtime.CompilerServices.MethodImplOptions.NoInlining)]
    private static List<WeakReference> Live()
    {
        // The fixed seed repeats the same sequence of operations in each run, so a failure can be
        // reproduced.
        var (chance, all, known) = (new Random(3), new List<CombatEntity>(), new List<WeakReference>());
        string[] kinds = ["Player", "Monster", "Creation3"];
        for (int i = 0; i < 10_000; i++)
        {
            var one = all.Count > 0 ? all[chance.Next(all.Count)] : null;
            switch (chance.Next(8))
            {
                // Three of eight numbers create an entity and two remove one, so the list tends to
                // grow towards its limit of 20. At the limit these three numbers do nothing. The
                // other cases are skipped if one is null or already destroyed.
                case < 3 when all.Count < 20:
                    all.Add((CombatEntity)AppFacade.luaManager.DoString($"return live '{kinds[chance.Next(3)]}'")![0]!);
                    known.Add(new WeakReference(all[^1]));
                    break;
                case 3 when one: AppFacade.luaManager.CallFunction("inherit", one); break;
                case 4 when one: one.UpdateEntityDeadState(chance.Next(2) == 0); break;
                case 5 when one: one.EnterSkillState(); break;
                case > 5 when one:
                    all.Remove(one);
                    one.OnDestroyEntity();
                    break;
            }

            // A frame runs only every seventh step, so several operations can hit the same entity
            // between two frames, such as a removal right after its creation.
            if (i % 7 == 0) GameLoop.RunFrame(0.02);
        }

        // After this no entity is meant to live, so whatever remains is a leak.
        foreach (var one in all) one.OnDestroyEntity();
        return known;
    }

    private static int CountObjects()
    {
        // Distinct keeps the lasting scene from being counted twice if it is among the loaded
        // ones.
        return Scenes.Loaded.Append(Scenes.Lasting).Distinct().SelectMany(static scene => scene.Roots).Sum(static root => Count(root.Transform));

        // Counts an object and all its descendants: a template with its agent gives 2.
        static int Count(Transform at)
        {
            int count = 1;
            for (int i = 0; i < at.ChildCount; i++) count += Count(at.GetChild(i));
            return count;
        }
    }

    /// <summary>Adds the managers that scripts need to create entities.</summary>
    internal static void AddManagers(TemporaryGame game)
    {
        // The constructor relies on these: scripts run in LuaManager, AddTemplate puts its pools
        // into SpawnPool, and make calls EntityManager.
        game.Add<LuaResManager>();
        game.Add<LuaManager>();
        game.Add<SpawnPool>();
        game.Add<EntityManager>();
        LuaResManager.SignLuaScriptAsInited();
    }

    /// <summary>Adds a minimal prefab for a kind of entity.</summary>
    internal static GameObject AddTemplate(string kind)
    {
        var template = new GameObject(kind);
        new GameObject("agent").Transform.SetParent(template.Transform);
        // The pool is named like a prefab path, for example adapter/actors/Monster.prefab, so kind
        // has to match the final kind, such as Creation3.
        AppFacade.spawnPool.CreatePool($"adapter/actors/{kind}.prefab", template);
        return template;
    }

    /// <summary>
    /// The list isn't emptied by reading, so the result covers everything since the constructor
    /// ran.
    /// </summary>
    private static string Heard() => (string)AppFacade.luaManager.DoString("return table.concat(heard, '|')")![0]!;

    private static CombatEntity Make(string kind, string table) => (CombatEntity)AppFacade.luaManager.DoString($"return make('{kind}', {table})")![0]!;
}
