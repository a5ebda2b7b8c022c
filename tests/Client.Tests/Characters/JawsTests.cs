/*
 * Checks what the player sees while another character holds the hero in its jaws: where the camera
 * looks, and which model of the hero is drawn. The tests bite and free the hero through
 * StartBitten and StopBitten, and run a frame before they check, so that the change can take
 * effect. The first follows one bite until the creature despawns; the second mixes bites with a
 * cutscene in several orders.
 */
using Engine.Rendering;
using KX;
using KX.Entites;
using KX.Utility;

namespace Client.Tests.Characters;

/// <summary>The hero held in the jaws of a creature.</summary>
public sealed class JawsTests(PackedGame packed) : CharacterTest(packed)
{
    [Fact]
    public void The_camera_follows_a_hero_held_in_jaws_and_returns_when_the_attacker_despawns()
    {
        var hero = CreateHero();
        // The creature's last effect outlives it for a while, and must not keep the hero attached.
        var creature = (EntityMonster)Ask("return actor.create('Monster', { id = 17, modelId = 303, position = { 152, 0, 118, 90 } }).entity")!;
        // The bite needs a bone of the creature's model, so its loading tasks must finish first.
        Assert.True(TemporaryGame.RunUntil(() => creature.modelView!.IsAllTaskFinished()));
        Ask("actor.all[17].entity:PlayEffect('spark', { effect = 'spark', path = 'skills/shared_light_hit', duration = 3, mountType = 1, bone = 'HP_right_hand', isNoNeedNewCreate = true })");
        // The hero faces another direction, with a raised hand.
        hero.positionAgent!.Rotation = Mathx.Euler(new Vector3(0, 90, 0));
        hero.GetBone("HP_right_hand")!.Position += Vector3.UnitY;
        hero.StartBitten(creature, "HP_right_hand");
        var (hand, view) = (creature.GetBone("HP_right_hand")!, hero.cameraView!.Target);
        GameLoop.RunFrame(0.02);
        Assert.True(view.lookAtTransform!.IsChildOf(hand));
        Assert.InRange(Vector3.Distance(hand.Position, view.lookAtTransform.Parent.FindDescendant("HP_right_hand")!.Position), 0, 0.05f);
        Assert.InRange(Vector3.Distance(hand.Position + Vector3.UnitY, view.lookAtTransform.Position), 0, 0.01f);
        Ask("actor.all[17]:destroy()");
        GameLoop.RunFrame(0.02);
        // The creature's object still exists thanks to the effect, so the camera must have been
        // released by the despawn and not by the destruction of the object.
        Assert.True(creature);
        Assert.Equal(hero.cameraTarget, view.lookAtTransform);
        Assert.Null(Create("{ 111 }").GetComponentInChildren<Framework.PoolReturnListener>(includeInactive: true));
        // Even after the despawn, the first coordinate returned lies within 3 of the 152 at which
        // the creature was created.
        Assert.Equal(152, hero.StopBitten()[0], 3f);
    }

    [Fact]
    public void Exactly_one_model_of_the_hero_is_visible_while_a_cutscene_and_being_held_in_jaws_overlap()
    {
        var hero = CreateHero();
        var other = Create("{ 111 }");
        var cutscenes = AppFacade.cutsceneManager;
        cutscenes.cameraMode = KX.Manager.CutsceneCameraMode.PRESET;
        var steps = new Dictionary<string, Action>
        {
            ["film"] = () => cutscenes.StartCutscene("dawn"),
            ["end"] = () => cutscenes.EndCutscene("dawn"),
            ["bite"] = () => hero.StartBitten(other, "HP_right_hand"),
            ["free"] = () => hero.StopBitten(),
        };
        // The orders cover overlaps in which either state starts or ends first. In the last one, a
        // single release must undo two bites.
        foreach (string order in (string[])["bite film free end", "film bite end free", "bite film end free", "film bite free end", "bite free film end", "bite bite free"])
        {
            foreach (string step in order.Split(' '))
            {
                steps[step]();
                GameLoop.RunFrame(0.02);
                // Two heads are one for the hero and one for the other player. The order and step
                // are compared only to name the failing case.
                Assert.Equal((order, step, 2), (order, step, CountHeads()));
            }
        }

        // Counts the visible heads, including that of the other player.
        int CountHeads()
        {
            var mask = hero.cameraView!.targetCamera!.CullingMask;
            var skins = new List<SkinnedMeshRenderer>();
            hero.GetComponentsInChildren(skins);
            other.GetComponentsInChildren(skins);
            // A mesh counts as a head if it has this blend shape, and as visible if the camera
            // draws its layer: layer 3 needs bit 8 of the mask.
            return skins.Count(skin => skin.Mesh!.FindBlendShape("nose") >= 0 && (mask & (1 << skin.GameObject.Layer)) != 0);
        }
    }
}
