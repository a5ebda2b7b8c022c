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
    public void Scripts_attach_and_remove_the_model_weapon_and_mount_of_an_entity()
    {
        packed.Use();
        new GameObject("start").AddComponent<GlobalGenerator>();
        Assert.True(TemporaryGame.RunUntil(static () => Scenes.Get("login") is { IsLoaded: true } && PackedGame.IsSceneReady()));
        // Removes the NPCs of the hamlet.
        Ask("actor.clear()");

        var hero = (EntityMainPlayer)Create("Player", "isMainPlayer = true");
        Assert.True(hero.playerMotorView && hero.cameraView && hero.playerAudioView);
        Assert.Equal("PlayerBody", hero.positionAgent!.GameObject.Name);
        Assert.Equal("HP_camera_target", hero.cameraTarget!.GameObject.Name);
        foreach (string kind in new[] { "Player", "Monster" })
        {
            var entity = Create(kind, "modelId = 301");
            Assert.True(entity.modelView && entity.motorView && entity.effectView);
            Assert.Equal(new Vector3(152, 118, 90), new Vector3(entity.GetCurrentPosition().X, entity.GetCurrentPosition().Z, entity.GetCurrentPosition().W), Near);
            Assert.True(TemporaryGame.RunUntil(() => entity.ani));
            Assert.Equal(301, entity.GetModelID());
        }

        // A sword hangs on the back, comes into the hand, and hangs at the saddle while its owner rides.
        var fighter = (CombatEntity)Ask("local body = { id = 17, position = { 152, 0, 118, 90 } } require('game.wardrobe').dress(body, { 401 }) return actor.create('Player', body).entity")!;
        Assert.True(TemporaryGame.RunUntil(() => fighter.GetEquipWeaponObj(0)));
        Assert.Equal("HP_hang_back", HangsOn());
        fighter.ChangeEquipState(0, true);
        Assert.Equal("HP_right_hand", HangsOn());
        fighter.ChangeEquipState(0, false);

        // A skill that ends after the sword was removed doesn't affect the next sword.
        fighter.SkillChangeEquipInfo(0, true);
        fighter.modelView!.ChangeEquipsModel(null);
        Assert.True(TemporaryGame.RunUntil(() => !fighter.GetEquipWeaponObj(0)));
        fighter.SkillChangeEquipInfo(0, false);
        Ask("require('game.wardrobe').dress(actor.all[17], { 401 })");
        Assert.True(TemporaryGame.RunUntil(() => fighter.GetEquipWeaponObj(0)));
        Assert.Equal("HP_hang_back", HangsOn());
        var rider = (EntityPlayer)fighter;
        Ask("require('game.locomotion').setGait(actor.all[17], 'RIDING')");
        Assert.True(TemporaryGame.RunUntil(() => rider.mount));
        Assert.Equal("HP_hang_saddle", HangsOn());
        var horse = rider.mount!;
        Assert.InRange(Vector3.Distance(rider.GetBone("HP_mount_sit")!.Position, horse.GetBone("HP_mount_sit")!.Position), 0, 0.01f);

        // The player dismounts, and the horse stays where it is.
        rider.positionAgent!.Position += new Vector3(5, 0, 0);
        Ask("require('game.locomotion').setGait(actor.all[17], 'ON_FOOT')");
        rider.positionAgent.Position += new Vector3(5, 0, 0);
        Assert.Equal(("HP_hang_back", null), (HangsOn(), rider.mount));
        Assert.Equal(157, horse.GetClientPos().X, 0.01f);

        // The second entity with the id 17 has replaced the first.
        horse.proxy!.Call("destroy");
        Assert.Equal(1L, Ask("local count = 0 for _ in pairs(actor.all) do count = count + 1 end return count"));
        Ask("actor.clear()");
        GameLoop.RunFrame(0.02);
        Assert.False(hero);
        Assert.Equal(0, AppFacade.spawnPool.Transform.ChildCount);

        string HangsOn() => fighter.GetEquipWeaponObj(0)!.Transform.Parent!.GameObject.Name;
    }

    private static bool Near(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < 0.01f;

    private static CombatEntity Create(string kind, string more) =>
        (CombatEntity)Ask($"return actor.create('{kind}', {{ id = 17, position = {{ 152, 0, 118, 90 }}, {more} }}).entity")!;

    private static object? Ask(string script) => AppFacade.luaManager.DoString($"local actor = require 'game.actor' {script}")!.FirstOrDefault();
}
