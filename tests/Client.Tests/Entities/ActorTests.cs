/*
 * Starts the packed sample game and checks the players, monsters, weapons and mounts that its Lua
 * scripts create. A test calls StartGame first, because Ask needs the running Lua manager, and
 * ends with RemoveAll, which fails if an object stays behind in the spawn pool. Entities are
 * created with the id 17, so later scripts reach them as actor.all[17]. Models and weapons can
 * appear some frames after their entity, so the tests wait with RunUntil before they look at them.
 * The shared collection keeps these tests from running in parallel with others that use the same
 * static scenes and managers.
 */
using KX;
using KX.Entites;

namespace Client.Tests.Entities;

/// <summary>Entities of the sample game, created by its scripts from its prefabs.</summary>
[Collection(typeof(PackedGames))]
public sealed class ActorTests(PackedGame packed) : IDisposable
{
    private readonly TemporaryGame game = new(hasManagerObject: false);

    public void Dispose() => game.Dispose();

    [Fact]
    public void Scripts_create_and_remove_entities_with_their_components_and_models()
    {
        StartGame();
        var hero = (EntityMainPlayer)Create("Player", "isMainPlayer = true");
        Assert.True(hero.playerMotorView && hero.cameraView && hero.playerAudioView);
        Assert.Equal("PlayerBody", hero.positionAgent!.GameObject.Name);
        Assert.Equal("HP_camera_target", hero.cameraTarget!.GameObject.Name);
        foreach (string kind in new[] { "Player", "Monster" })
        {
            var entity = Create(kind, "modelId = 301");
            Assert.True(entity.modelView && entity.motorView && entity.effectView);
            // The script's position is x, y, z and direction. Y is left out of the comparison, so
            // 152, 118 and 90 are checked but not the 0.
            Assert.Equal(new Vector3(152, 118, 90), new Vector3(entity.GetCurrentPosition().X, entity.GetCurrentPosition().Z, entity.GetCurrentPosition().W), Near);
            Assert.True(TemporaryGame.RunUntil(() => entity.ani));
            Assert.Equal(301, entity.GetModelID());
        }

        // Each entity with the id 17 has replaced the previous one.
        Assert.Equal(1L, Ask("local count = 0 for _ in pairs(actor.all) do count = count + 1 end return count"));
        RemoveAll();
        // The hero was the first entity with the id 17. A destroyed object converts to false
        // although the variable still refers to it.
        Assert.False(hero);
    }

    [Fact]
    public void A_weapon_hangs_on_the_back_until_it_is_drawn()
    {
        StartGame();
        var fighter = CreateFighter();
        Assert.Equal("HP_hang_back", HangsOn(fighter));
        fighter.ChangeEquipState(0, true);
        Assert.Equal("HP_right_hand", HangsOn(fighter));
        fighter.ChangeEquipState(0, false);
        Assert.Equal("HP_hang_back", HangsOn(fighter));
        RemoveAll();
    }

    [Fact]
    public void A_skill_that_ends_after_its_weapon_was_removed_does_not_affect_the_next_weapon()
    {
        StartGame();
        var fighter = CreateFighter();
        fighter.SkillChangeEquipInfo(0, true);
        fighter.modelView!.ChangeEquipsModel(null);
        // The slot has to be empty before the skill ends, otherwise the old weapon would take the
        // change and the test would prove nothing.
        Assert.True(TemporaryGame.RunUntil(() => !fighter.GetEquipWeaponObj(0)));
        fighter.SkillChangeEquipInfo(0, false);
        Ask("require('game.wardrobe').dress(actor.all[17], { 401 })");
        Assert.True(TemporaryGame.RunUntil(() => fighter.GetEquipWeaponObj(0)));
        // Had the end of the skill left a state behind for slot 0, the new weapon could hang in
        // the hand instead.
        Assert.Equal("HP_hang_back", HangsOn(fighter));
        RemoveAll();
    }

    [Fact]
    public void The_weapon_of_a_rider_hangs_at_the_saddle_and_the_horse_stays_where_the_rider_dismounts()
    {
        StartGame();
        var rider = CreateFighter();
        Ask("require('game.locomotion').setGait(actor.all[17], 'RIDING')");
        Assert.True(TemporaryGame.RunUntil(() => rider.mount));
        Assert.Equal("HP_hang_saddle", HangsOn(rider));
        var horse = rider.mount!;
        // The rider sits right if the seat bones of both skeletons meet.
        Assert.InRange(Vector3.Distance(rider.GetBone("HP_mount_sit")!.Position, horse.GetBone("HP_mount_sit")!.Position), 0, 0.01f);

        // The first step is made while riding and takes the horse along from 152 to 157. The
        // second is made on foot, so the rider goes on to 162 and the horse has to stay at 157.
        rider.positionAgent!.Position += new Vector3(5, 0, 0);
        Ask("require('game.locomotion').setGait(actor.all[17], 'ON_FOOT')");
        rider.positionAgent.Position += new Vector3(5, 0, 0);
        Assert.Equal(("HP_hang_back", null), (HangsOn(rider), rider.mount));
        Assert.Equal(157, horse.GetClientPos().X, 0.01f);

        // The rider has let go of the horse, so it is destroyed through its own Lua table before
        // RemoveAll expects an empty pool.
        horse.proxy!.Call("destroy");
        RemoveAll();
    }

    private void StartGame()
    {
        packed.Use();
        new GameObject("start").AddComponent<GlobalGenerator>();
        Assert.True(TemporaryGame.RunUntil(static () => Scenes.Get("login") is { IsLoaded: true } && PackedGame.IsSceneReady()));
        // Removes the NPCs of the hamlet.
        Ask("actor.clear()");
    }

    /// <summary>Removes all entities, and asserts that none of their objects remain.</summary>
    private static void RemoveAll()
    {
        Ask("actor.clear()");
        // Destroyed objects leave the pool during a frame, so the children are counted after one.
        GameLoop.RunFrame(0.02);
        Assert.Equal(0, AppFacade.spawnPool.Transform.ChildCount);
    }

    /// <summary>Creates a player with a sword.</summary>
    private static EntityPlayer CreateFighter()
    {
        // The body is dressed before the entity is created, so the sword with the id 401 is part
        // of its first equipment.
        var fighter = (EntityPlayer)Ask("local body = { id = 17, position = { 152, 0, 118, 90 } } require('game.wardrobe').dress(body, { 401 }) return actor.create('Player', body).entity")!;
        Assert.True(TemporaryGame.RunUntil(() => fighter.GetEquipWeaponObj(0)));
        return fighter;
    }

    private static string HangsOn(EntityPlayer fighter) => fighter.GetEquipWeaponObj(0)!.Transform.Parent!.GameObject.Name;

    private static bool Near(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < 0.01f;

    /// <summary>
    /// The text in more is pasted into a Lua table, so it has to be a valid list of fields such as
    /// modelId = 301.
    /// </summary>
    private static CombatEntity Create(string kind, string more) =>
        (CombatEntity)Ask($"return actor.create('{kind}', {{ id = 17, position = {{ 152, 0, 118, 90 }}, {more} }}).entity")!;

    /// <summary>
    /// Puts the actor module in scope for the script. A script without a return value, such as
    /// actor.clear(), yields null.
    /// </summary>
    private static object? Ask(string script) => AppFacade.luaManager.DoString($"local actor = require 'game.actor' {script}")!.FirstOrDefault();
}
