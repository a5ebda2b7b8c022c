/*
 * Checks the components that drive a character's Animator: AvatarAnimatorView for layers, skills,
 * hit stops and root motion, LookAtView for the head and RagdollView for defeats. The constructor
 * builds a small controller and attaches the view to the animator's object; the other two
 * components are added by the tests that need them. Tests call a component and then read the
 * animator or rig. Some effects must show at once, while others need Run to advance the shared
 * game loop.
 */
using Addons.Ragdoll;
using Engine.Animation;
using Engine.Rendering;
using KX.Game;

namespace Client.Tests.Characters;

public sealed class AnimatorViewTests : IDisposable
{
    private const double Frame = 1.0 / 30;

    private readonly Animator animator = new GameObject("figure").AddComponent<Animator>();
    private readonly AvatarAnimatorView view;

    public AnimatorViewTests()
    {
        // One loop lasts a second and travels 3 units along Z, from which the root motion test
        // derives its distance.
        var walk = new AnimationClip(1, [], []) { Wrap = WrapMode.Loop, Travel = [Vector3.Zero, new(0, 0, 3)] };
        // Layer 1 is the skill layer and rests in "empty", its first state. The disengage, mount
        // and fly layers start at weight 0, so a weight above that comes from the view.
        animator.Controller = new AnimatorController
        {
            Parameters =
            [
                new() { Name = "moving", Kind = ParameterKind.Bool }, new() { Name = "skillSpeed", Value = 1 },
                new() { Name = "slash", Kind = ParameterKind.Trigger }, new() { Name = "skill_break", Kind = ParameterKind.Trigger },
            ],
            Layers =
            [
                new() { Name = "Base", States = [new() { Name = "walk", Clip = walk }] },
                new() { Name = "SkillLayer", States = [new() { Name = "empty" }, new() { Name = "chop", Clip = walk }] },
                .. new[] { "DisengageIdleLayer", "DisengageRunLayer", "MountLayer", "FlyLayer", "FlyBoostLayer" }
                    .Select(static name => new AnimatorLayer { Name = name, Weight = 0, States = [new() { Name = "empty" }] }),
            ],
        };
        view = animator.GameObject.AddComponent<AvatarAnimatorView>();
        view.InitAnimatorView(17);
    }

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void The_animator_switches_between_its_idle_and_run_layers_and_turns_both_off_after_a_defeat()
    {
        view.SetDisengageLayer();
        // No frame runs in this test, so the view has to switch these layers immediately rather
        // than blend them.
        Assert.Equal((1, 0), Disengaged);
        view.StartMove(2);
        Assert.Equal((0, 1, 2, true), (Disengaged.Idle, Disengaged.Run, animator.Speed, animator.GetBool("moving")));
        // Set before StopMove, which then leaves both layers at 0 instead of bringing the idle
        // layer back. Speed and "moving" are reset all the same.
        view.entityDead = true;
        view.StopMove();
        Assert.Equal((0, 0, 1, false), (Disengaged.Idle, Disengaged.Run, animator.Speed, animator.GetBool("moving")));
    }

    [Fact]
    public void A_skill_animation_plays_by_state_name_or_trigger_and_can_be_interrupted()
    {
        view.PlaySkillAnim("chop", 0, 1.5f, isTigger: false);
        // The state is entered at once, slightly past its start at 0.03 turns, and the speed goes
        // into a parameter rather than into Animator.Speed.
        Assert.Equal(("chop", 0.03f, 1.5f), (animator.GetState(1).Name, animator.GetState(1).Turns, animator.GetFloat("skillSpeed")));
        view.BreakSkillAnim();
        Assert.Equal("empty", animator.GetState(1).Name);

        view.PlaySkillAnim("slash", 0, 1, isTigger: true);
        Assert.True(animator.GetBool("slash"));
        // Stopping withdraws the pending "slash" trigger and raises "skill_break" in its place.
        view.StopSkillAnim();
        Assert.Equal((false, true), (animator.GetBool("slash"), animator.GetBool("skill_break")));
        view.PlaySkillAnim("chop", 0, 1, isTigger: false);
        // A leftover break trigger could interrupt the new skill, so starting one has to clear it.
        Assert.False(animator.GetBool("skill_break"));
    }

    [Fact]
    public void A_hit_stop_pauses_the_animator_for_its_duration()
    {
        view.FrameFreeze(0.1f);
        // Moving during the stop must not wake the animator: its speed stays 0.
        view.StartMove(2);
        Assert.Equal(0, animator.Speed);
        // Four frames last 0.133 s, longer than the stop of 0.1 s. The speed is then 1, not the 2
        // passed to StartMove in the meantime.
        Run(4);
        Assert.Equal(1, animator.Speed);
    }

    [Fact]
    public void A_hit_stop_is_ended_by_disabling_the_view_but_not_by_a_shorter_hit_stop()
    {
        view.FrameFreeze(5);
        // The shorter stop would be over after two frames (0.067 s), so the speed of 0 shows that
        // the longer one still counts.
        view.FrameFreeze(0.01f);
        Run(2);
        Assert.Equal(0, animator.Speed);
        // Nearly 5 s of the stop remain, and no frame runs before the check: disabling itself must
        // restore the speed.
        view.Enabled = false;
        Assert.Equal(1, animator.Speed);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(4)]
    public void Layer_weights_change_independently_of_the_frame_rate_towards_the_last_request(int framesForOne)
    {
        view.LerpMountLayerWeight(1);
        view.ChangeFlyBoost(true, null);
        Run(3 * framesForOne, Frame / framesForOne);
        Assert.Equal(0.59f, view.GetMountLayerWeight(), 0.05f);
        Assert.Equal(0.42f, BoostWeight, 0.05f);
        // Reverses the mount layer midway while the boost layer continues, so the two must not
        // share a target.
        view.LerpMountLayerWeight(0);
        Run(12 * framesForOne, Frame / framesForOne);
        // Compared without tolerance: after another 0.4 s the weights must have arrived, not just
        // come close.
        Assert.Equal((0, 1), (view.GetMountLayerWeight(), BoostWeight));
    }

    [Fact]
    public void Disabling_the_view_completes_changes_of_layer_weights_at_once()
    {
        view.ChangeFlyBoost(true, null);
        // Brings the boost layer up first, so that the request to turn it off has something to
        // change.
        Run(12);
        view.LerpMountLayerWeight(1);
        view.ChangeFlyBoost(false, null);
        // No frame follows the two requests, so deactivation itself has to set the final weights.
        view.GameObject.SetActive(false);
        Assert.Equal((1, 0), (view.GetMountLayerWeight(), BoostWeight));
    }

    [Fact]
    public void Root_motion_is_reported_only_while_it_is_enabled()
    {
        float way = 0;
        view.RegisterAnimPosChangeListener(delta => way += delta.Z);
        Run(3);
        // The walk is already playing, but its travel must not reach the listener yet.
        Assert.Equal(0, way);
        view.EnableAnimMove(true);
        Run(3);
        // Three frames make 0.1 s, and at 3 units per second that is 0.3.
        Assert.Equal(0.3f, way, 0.01f);
    }

    /// <param name="angle">The expected angle from straight ahead, in degrees.</param>
    /// <param name="around">The expected direction of the turn: 0 down, 90 left, 180 up, 270 right.</param>
    [Theory]
    [InlineData("0 1 5", false, 0, 0)]
    [InlineData("-5 1 5", false, 45, 90)]
    [InlineData("5 1 5", false, 45, 270)]
    [InlineData("0 6 5", false, 0, 0)]
    [InlineData("0 6 5", true, 45, 180)]
    [InlineData("0 1 -5", false, 0, 0)]
    [InlineData("20 1 20", false, 0, 0)]
    public void A_head_turns_towards_a_target_within_its_range(string place, bool isCloseShot, float angle, float around)
    {
        animator.Controller = new AnimatorController
        {
            Parameters = [new() { Name = "lookAt_around" }, new() { Name = "lookAt_weight" }],
            Layers = [new(), new() { Name = "LookAtLayer" }],
        };
        var other = new GameObject("other").AddComponent<Camera>();
        float[] at = [.. place.Split(' ').Select(float.Parse)];
        other.Transform.Position = new Vector3(at);
        var look = animator.GameObject.AddComponent<LookAtView>();
        look.lookFrom = new GameObject("head").Transform;
        look.lookFrom.Position = Vector3.UnitY;
        look.SetAnimator(animator);
        look.SetLookAtTarget(other.Transform, 120, 10);
        // The same object serves as target and as camera, so the close-shot flag alone makes the
        // difference between the two "0 6 5" cases.
        look.SetLookAtCamera(other, 120, 0);
        look.inCameraCloseShot = isCloseShot;
        // Two seconds give the head time to settle, as the final angle is what is compared.
        Run(60);
        Assert.Equal(angle, animator.GetFloat("lookAt_weight"), 0.5f);
        // Without a turn the direction has no meaning, so it is not checked.
        if (angle > 0) Assert.Equal(around, animator.GetFloat("lookAt_around"), 0.5f);
    }

    [Fact]
    public void A_ragdoll_is_pushed_at_the_hit_bones_and_can_be_reset()
    {
        var rig = new GameObject("rig").AddComponent<RagdollRig>();
        rig.Transform.SetParent(animator.Transform);
        foreach (string name in new[] { "hips", "chest" })
        {
            var bone = new GameObject(name).Transform;
            bone.SetParent(animator.Transform);
            bone.Position = new Vector3(0, name == "hips" ? 5 : 6, 0);
            // The order matters: Muscles is read with the same indices below, 0 for the hips and 1
            // for the chest.
            rig.Bones.Add(new RagdollBone { Bone = bone });
        }

        var ragdoll = animator.GameObject.AddComponent<RagdollView>();
        ragdoll.InitRagdollView();
        // No bone is called "tail"; an unknown name must not stop the push on the chest.
        ragdoll.PlayRagdollDead(new Vector3(0, 8, 0), ["chest", "tail"]);
        Run(3);
        Assert.InRange(rig.Muscles[1].Body.Velocity.Y, 2, 4);
        // The hips were not hit, so they just fall while the chest moves up.
        Assert.True(rig.Muscles[0].Body.Velocity.Y < 0);
        ragdoll.DestroyRagdollView();
        // The fall is undone: the hips are back at their height of 5.
        Assert.Equal(5, rig.Bones[0].Bone!.Position.Y, 1e-3f);
        ragdoll.SetRagdollActive(false);
        ragdoll.PlayRagdollDead(Vector3.UnitY, []);
        // While ragdolls are switched off, a further defeat must leave the rig disabled.
        Assert.Equal(RagdollMode.Disabled, rig.Mode);
        ragdoll.SetRagdollActive(true);
    }

    private (float Idle, float Run) Disengaged => (Weight("DisengageIdleLayer"), Weight("DisengageRunLayer"));

    private float BoostWeight => Weight("FlyBoostLayer");

    /// <summary>
    /// Looks the layer up by name, so tests do not depend on the order of layers in the controller.
    /// </summary>
    private float Weight(string layer) => animator.GetLayerWeight(animator.GetLayerIndex(layer));

    /// <summary>
    /// Advances the whole game loop, so components on other objects, such as the ragdoll rig, are
    /// updated as well.
    /// </summary>
    private static void Run(int frames, double seconds = Frame)
    {
        for (int i = 0; i < frames; i++) GameLoop.RunFrame(seconds);
    }
}
