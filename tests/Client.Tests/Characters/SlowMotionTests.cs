/*
 * Lets a script start the slow motion of a boss defeat and checks that time scale, interface and
 * hero camera return, whichever way it ends.
 */
using KX;

namespace Client.Tests.Characters;

/// <summary>The slow motion of a boss defeat.</summary>
public sealed class SlowMotionTests(PackedGame packed) : CharacterTest(packed)
{
    [Fact]
    public void Time_scale_camera_and_interface_are_restored_after_the_slow_motion_of_a_boss_defeat_even_if_interrupted()
    {
        var hero = CreateHero();
        Create("{ 111 }");
        // The camera shake is a clip for the whole camera rig, which animates objects by their name.
        var shaken = new GameObject("MainCamera").Transform;
        shaken.SetParent(hero.cameraView!.targetCamera!.Transform, keepWorldPlacement: false);
        // The first two actions cut the slow motion short; the empty one lets it run out by
        // itself.
        foreach (var end in (Action[])[() => hero.GameObject.SetActive(false), hero.StopRoutines, static () => { }])
        {
            Ask("actor.all[5].entity:SetCameraShow(actor.all[17].entity, { y = 9, anim = 'Adapter/Ani/CameraShake/roar.anim', darkTime1 = 0, darkTime2 = 0, darkTime3 = 0 })");
            Assert.True(Time.TimeScale < 1 && !AppFacade.uiManager.uiRootCanvas.GameObject.ActiveSelf && !hero.cameraView.Enabled);
            // Once the clip has moved the object, the interruption falls within the running slow
            // motion.
            Assert.True(TemporaryGame.RunUntil(() => shaken.LocalPosition != default));
            end();
            hero.GameObject.SetActive(true);
            Assert.True(TemporaryGame.RunUntil(static () => Time.TimeScale == 1));
            Assert.True(AppFacade.uiManager.uiRootCanvas.GameObject.ActiveSelf && hero.cameraView.Enabled);
            // A leftover offset would satisfy the wait of the next round at once.
            shaken.LocalPosition = default;
        }
    }
}
