/*
 * Verifies that a cutscene's copy of a character looks like the character, is independent of it
 * and cleans up after itself. The tests create a player, start the cutscene dawn, have the manager
 * copy the player from Lua and compare both hierarchies. A copy has its own model and effect views
 * but no Entity, so its state is read through those.
 */
using Engine.Animation;
using Engine.Rendering;
using KX;
using KX.Entites;
using KX.Game;

namespace Client.Tests.Characters;

/// <summary>Copies of characters that act in cutscenes.</summary>
public sealed class CutsceneActorTests(PackedGame packed) : CharacterTest(packed)
{
    [Fact]
    public void The_copy_of_a_player_for_a_cutscene_is_complete_even_if_the_player_is_still_loading()
    {
        var player = Create("{ 1003 }");
        Ask("require('game.locomotion').setGait(actor.all[17], 'RIDING')");
        Assert.True(TemporaryGame.RunUntil(() => player.mount));
        AppFacade.cutsceneManager.StartCutscene("dawn");
        // The script also stores the copy in a Lua global, which the effect script below uses.
        var copy = (Transform)Ask("copy = KX.AppFacade.cutsceneManager:CopyNpcModel(1, actor.all[17].entity) return copy")!;
        var (skins, others) = (new List<SkinnedMeshRenderer>(), new List<SkinnedMeshRenderer>());
        copy.GetComponentsInChildren(skins);
        player.GetComponentsInChildren(others);
        Assert.Equal(others.Select(static skin => skin.Mesh), skins.Select(static skin => skin.Mesh));
        // Bones still belonging to the player would make the copy move along with it.
        Assert.All(skins.SelectMany(static skin => skin.Bones), bone => Assert.True(bone!.IsChildOf(copy)));
        Assert.Null(copy.GetComponentInChildren<Entity>(includeInactive: true));
        Ask("KX.AppFacade.cutsceneManager:PlayEffect(copy.GameObject, 'spark', { effect = 'spark', path = 'skills/shared_light_hit', mountType = 1, bone = 'HP_right_hand', isNoNeedNewCreate = true })");
        Assert.Equal("HP_right_hand", copy.GetComponent<EffectView>()!.GetEffectByKey("spark")!.Parent!.GameObject.Name);

        // Copies entities that are still loading. One of them is the hero, whose copy was preloaded.
        foreach (string way in (string[])["CopyNpcModel(2, body.entity)", "CloneMainPlayer { cutsceneName = 'dawn', id = 2, pos = { 152, 0, 118 } }"])
        {
            // Only the second way needs a main player. Both run with a preloaded copy 2, and
            // nothing waits for loading before the copy is requested. The face is set while the
            // head may still be missing, so it has to be remembered for both models.
            var late = (Transform)Ask($$"""
                body = { id = 18, isMainPlayer = {{(way.StartsWith("Clone") ? "true" : "false")}}, position = { 152, 0, 118, 90 } }
                require('game.wardrobe').dress(body, { 1501, 2002, 2104, 3205 })
                actor.create('Player', body)
                body.entity:SetFacialInfo(body.face)
                local cutscenes = KX.AppFacade.cutsceneManager
                cutscenes:StartPreLoad 'dawn'
                cutscenes:CloneMainPlayer { cutsceneName = 'dawn', isPreLoad = true, id = 2 }
                return cutscenes:{{way}}
                """)!;
            // The position is known at once, even though the parts are not loaded yet.
            Assert.Equal(152, AppFacade.cutsceneManager.GetCurrentPos(2)[0]);
            var entity = (Entity)Ask("return body.entity")!;
            Assert.True(TemporaryGame.RunUntil(() => entity.modelView!.IsAllTaskFinished() && late.GetComponent<ModelView>()!.IsAllTaskFinished()));
            late.GetComponentsInChildren(skins);
            entity.GetComponentsInChildren(others);
            // The two models load separately and their parts may arrive in different orders, so
            // the names are sorted first.
            Assert.Equal(others.Select(static skin => skin.Mesh!.Name).Order(), skins.Select(static skin => skin.Mesh!.Name).Order());
            Assert.Equal((100, 100), (Shape(HeadOf(entity.modelView!), "nose"), Shape(HeadOf(late.GetComponent<ModelView>()!), "nose")));
            AppFacade.cutsceneManager.MoveModelStart(2, [0, 0, 0]);
            // The copy must have a working animator of its own to show the walk.
            Assert.True(late.GetComponentInChildren<Animator>()!.GetBool("moving"));
        }

        AppFacade.cutsceneManager.EndCutscene("dawn");
        AppFacade.cutsceneManager.EndPreLoad("dawn");
    }

    [Fact]
    public void An_effect_that_a_cutscene_actor_plays_at_the_camera_ends_with_the_cutscene()
    {
        Create("{ 111 }");
        AppFacade.cutsceneManager.StartCutscene("dawn");
        var copy = (Transform)Ask("copy = KX.AppFacade.cutsceneManager:CopyNpcModel(1, actor.all[17].entity) return copy")!;
        Ask("KX.AppFacade.cutsceneManager:PlayEffect(copy.GameObject, 'rain', { effect = 'rain', path = 'skills/shared_light_hit', mountType = 5 })");
        // The object is kept here because the copy and its view may be gone once the cutscene has
        // ended.
        var effect = copy.GetComponent<EffectView>()!.GetEffectByKey("rain")!.GameObject;
        Assert.True(effect.ActiveSelf);
        // This effect is placed at the camera and not under the copy, so removing the copy alone
        // would not end it.
        AppFacade.cutsceneManager.EndCutscene("dawn");
        GameLoop.RunFrame(0.02);
        Assert.False(effect.ActiveSelf);
    }
}
