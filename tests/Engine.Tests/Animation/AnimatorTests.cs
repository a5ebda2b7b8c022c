/*
 * Checks how an animator picks states, blends clips and raises events, by stepping the game loop
 * at a fixed 0.1 s and reading the heights or rotation of a small figure. The tests build a
 * controller in code, often with constant-height clips from Lift, hand it to Follow and advance
 * time with Run, so an expected value can be worked out from the frame count. Assigning the
 * controller to an active object already applies the first state, which is why some tests assert
 * before any frame has run. Objects live in shared scenes and are destroyed after each test.
 */
using Engine.Animation;

namespace Engine.Tests.Animation;

public sealed class AnimatorTests : IDisposable
{
    private const float Frame = 0.1f;

    /// <summary>
    /// The figure is Figure &gt; Hip &gt; Arm &gt; Hand. Clips name a part directly, so "Hand" is
    /// found although it lies three levels below the animator.
    /// </summary>
    private readonly Transform root = new GameObject("Figure").Transform;
    private readonly Transform hip;
    private readonly Transform hand;

    public AnimatorTests()
    {
        hip = Part("Hip", root);
        hand = Part("Hand", Part("Arm", hip));
    }

    /// <summary>
    /// The test framework builds a new instance for each test, so this runs between tests and keeps
    /// one figure from being animated by the next test's frames.
    /// </summary>
    public void Dispose() => Scenes.DestroyAll();

    /// <summary>
    /// Walks one controller through a faded transition, a trigger that works from any state and an
    /// exit by time. The steps build on each other: speed stays 1 from the first SetFloat on, which
    /// decides where the figure ends up after the jump.
    /// </summary>
    [Fact]
    public void Parameters_triggers_and_exit_times_start_transitions()
    {
        var animator = Follow(new AnimatorController
        {
            Parameters = [new() { Name = "speed" }, new() { Name = "jump", Kind = ParameterKind.Trigger }],
            Layers =
            [
                new()
                {
                    States =
                    [
                        new() { Name = "Stand", Clip = Lift("Hip", 1), Next = [new() { To = "Go", When = ["speed > 0.5"], Over = 0.4f }] },
                        new() { Name = "Go", Clip = Lift("Hip", 2), Next = [new() { To = "Stand", When = ["speed < 0.5", "!jump"], Over = 0 }] },
                        new() { Name = "Jump", Clip = Lift("Hip", 5), Next = [new() { To = "Stand", After = 1, Over = 0 }] },
                    ],
                    Always = [new() { To = "Jump", When = ["jump"], Over = 0 }],
                },
            ],
        });
        Assert.Equal(1, hip.LocalPosition.Y);

        animator.SetFloat("speed", 1);
        // The fade to Go takes 0.4 s. After 0.2 s it is about half done, so the height is near
        // 1.5, between 1 and 2; three more frames take it past its end.
        Run(2);
        Assert.InRange(hip.LocalPosition.Y, 1.3f, 1.7f);
        Run(3);
        Assert.Equal(("Go", 2), (animator.GetState().Name, hip.LocalPosition.Y));

        animator.SetTrigger("jump");
        Run(1);
        // Over = 0 switches within one frame, and taking the transition uses up the trigger, so
        // GetBool is false again.
        Assert.Equal(("Jump", 5, false), (animator.GetState().Name, hip.LocalPosition.Y, animator.GetBool("jump")));
        // Jump leaves after one full pass of its 1 s clip. Stand then passes on to Go because
        // speed is still 1. That last fade needs 0.4 s and can't be over yet, so GetState already
        // names the target while a fade is running.
        Run(11);
        Assert.Equal("Go", animator.GetState().Name);
        animator.Play("Stand", share: 0.5f);
        Assert.Equal(0.5f, animator.GetState().Turns);
    }

    /// <summary>
    /// The Arms layer also moves the hip to 9, but its mask holds only Arm and what hangs below it,
    /// so the hip stays at 1 from the first layer.
    /// </summary>
    [Fact]
    public void A_second_layer_is_blended_by_its_weight_only_on_the_parts_in_its_mask()
    {
        var animator = Follow(new AnimatorController
        {
            Layers =
            [
                new() { States = [new() { Name = "Walk", Clip = Lift("Hip", 1, "Hand", 1) }] },
                new() { Name = "Arms", Parts = ["Arm"], States = [new() { Name = "Wave", Clip = Lift("Hip", 9, "Hand", 3) }, new() { Name = "empty" }] },
            ],
        });
        Assert.Equal((1, 3), (hip.LocalPosition.Y, hand.LocalPosition.Y));
        // Half the weight puts the hand midway between the layers: 1 + (3 - 1) * 0.5 = 2.
        animator.SetLayerWeight(animator.GetLayerIndex("Arms"), 0.5f);
        Run(1);
        Assert.Equal(2, hand.LocalPosition.Y);
        // A state without a clip contributes nothing even though its layer still has weight 0.5,
        // so the first layer's 1 shows through.
        animator.Play("empty", 1);
        Run(1);
        Assert.Equal(1, hand.LocalPosition.Y);
        Assert.Equal(-1, animator.GetLayerIndex("Legs"));
    }

    /// <summary>
    /// The clips sit at 0, 3 and 6 with heights 1, 2 and 3. An x of 1.5 is halfway between the
    /// first two and gives 1.5; an x of 9 lies beyond the last clip and is held at 3 rather than
    /// extrapolated.
    /// </summary>
    [Theory]
    [InlineData(0, 0, 1)]
    [InlineData(3, 0, 2)]
    [InlineData(1.5f, 0, 1.5f)]
    [InlineData(9, 0, 3)]
    [InlineData(6, 0, 3)]
    public void A_one_dimensional_blend_tree_interpolates_between_clips(float x, float y, float height)
    {
        var animator = Follow(Mixed(["x"], (1, new(0)), (2, new(3)), (3, new(6))));
        animator.SetFloat("x", x);
        animator.SetFloat("y", y);
        Run(1);
        Assert.Equal(height, hip.LocalPosition.Y, 1e-4f);
    }

    [Fact]
    public void A_two_dimensional_blend_tree_interpolates_between_clips()
    {
        var animator = Follow(Mixed(["x", "y"], (0, new(0, 0)), (1, new(1, 0)), (4, new(0, 1))));
        animator.SetFloat("y", 1);
        Run(1);
        Assert.Equal(4, hip.LocalPosition.Y, 1e-4f);
        // The point (0.5, 0) is on the edge between the clips of height 0 and 1, so the result is
        // 0.5 and the clip of height 4 must have no share in it.
        animator.SetFloat("x", 0.5f);
        animator.SetFloat("y", 0);
        Run(1);
        Assert.Equal(0.5f, hip.LocalPosition.Y, 1e-4f);
    }

    /// <summary>
    /// 170 and -170 degrees are 20 degrees apart across 180, so their middle is 180. Averaging the
    /// plain angles would give 0, the opposite direction.
    /// </summary>
    [Fact]
    public void Rotations_blend_along_the_shortest_path()
    {
        static BlendClip Turned(float degrees, float at) => new()
        {
            Clip = new AnimationClip(1, [new("Hip", ChannelKind.Rotation)], [Mathx.Euler(0, degrees, 0).AsVector4()]),
            At = new(at),
        };

        var animator = Follow(new AnimatorController
        {
            Parameters = [new() { Name = "x" }],
            Layers = [new() { States = [new() { Name = "Mix", By = ["x"], Blend = [Turned(170, 0), Turned(-170, 1)] }] }],
        });
        animator.SetFloat("x", 0.5f);
        Run(1);
        Assert.Equal(0, Mathx.Angle(Mathx.Euler(0, 180, 0), hip.LocalRotation), 0.1f);
    }

    /// <summary>
    /// At speed 0.5 a pass of the 1 s clip takes 20 frames. 39 frames are 1.95 passes, which is two
    /// rounds of events but not yet a third "begin", and a travel of 1.95 * 2 = 3.9.
    /// </summary>
    [Fact]
    public void A_looping_clip_repeats_its_animation_events_and_root_motion_in_every_pass()
    {
        var clip = new AnimationClip(1, [], [])
        {
            Wrap = WrapMode.Loop,
            Events = [new(0, "Begin"), new(0.45f, "Step", "left", 7), new(0.5f, "Secret")],
            Travel = [Vector3.Zero, new(0, 0, 2)],
        };
        var ears = root.GameObject.AddComponent<Ears>();
        var animator = Follow(new AnimatorController { Layers = [new() { States = [new() { Name = "Walk", Clip = clip, Speed = 0.5f }] }] });
        animator.TellsTravel = true;
        float way = 0;
        animator.Travelled += step => way += step.Z;
        // Steps are reported turned by the root's rotation, so half a turn around Y makes the
        // forward travel negative.
        root.EulerAngles = new Vector3(0, 180, 0);
        Run(39);
        Assert.Equal("begin left7 begin left7 ", ears.Heard);
        Assert.Equal(-3.9f, way, 1e-3f);

        // Without a controller the frames go on but no more travel is reported, so the sum must
        // stand still.
        animator.Controller = null;
        Run(5);
        Assert.Equal(-3.9f, way, 1e-3f);
    }

    /// <summary>
    /// Five frames at speed 0.5 cover a quarter of the clip, so the way is 0.25 * 2 = 0.5. A speed
    /// lost through the exception would change that sum.
    /// </summary>
    [Fact]
    public void An_exception_in_a_root_motion_handler_does_not_change_the_playback_speed()
    {
        var clip = new AnimationClip(1, [], []) { Wrap = WrapMode.Loop, Travel = [Vector3.Zero, new(0, 0, 2)] };
        var animator = Follow(new AnimatorController { Layers = [new() { States = [new() { Name = "Walk", Clip = clip, Speed = 0.5f }] }] });
        animator.TellsTravel = true;
        float way = 0;
        animator.Travelled += step => way += step.Z;
        // Handlers run in the order they were added, so the sum above is updated before this one
        // throws.
        animator.Travelled += static _ => throw new InvalidOperationException("Nobody can walk here.");
        Run(5);
        Assert.Equal(0.5f, way, 1e-3f);
    }

    /// <summary>
    /// Time runs forwards for 1 s and then back. Expected texts and ways are totals since the
    /// start, not per step.
    /// </summary>
    [Fact]
    public void A_ping_pong_clip_plays_its_animation_events_and_root_motion_backwards_in_every_second_pass()
    {
        var clip = new AnimationClip(1, [], [])
        {
            Wrap = WrapMode.PingPong,
            Events = [new(0, "Begin"), new(0.25f, "Step", "left", 7)],
            Travel = [Vector3.Zero, new(0, 0, 2)],
        };
        var ears = root.GameObject.AddComponent<Ears>();
        var animator = Follow(new AnimatorController { Layers = [new() { States = [new() { Name = "Swing", Clip = clip }] }] });
        animator.TellsTravel = true;
        float way = 0;
        animator.Travelled += step => way += step.Z;
        // After 1.5 s the clip is back at 0.5, so the way is 2 - 1 = 1. At 1.9 s it has crossed
        // 0.25 backwards and "left7" sounds again. At 2.3 s it has turned at 0, where "begin"
        // sounds just once, and crossed 0.25 forwards, with a way of 0.3 * 2 = 0.6.
        foreach (var (frames, heard, z) in (ReadOnlySpan<(int, string, float)>)[(15, "begin left7 ", 1), (4, "begin left7 left7 ", 0.2f), (4, "begin left7 left7 begin left7 ", 0.6f)])
        {
            Run(frames);
            Assert.Equal(heard, ears.Heard);
            Assert.Equal(z, way, 1e-3f);
        }
    }

    [Fact]
    public void Playing_a_missing_state_keeps_the_current_one_and_is_logged_with_the_names_of_state_and_controller()
    {
        var warnings = new List<string>();
        void Keep(LogEntry entry) => warnings.Add(entry.Message);
        var animator = Follow(new AnimatorController { Name = "bear", Layers = [new() { States = [new() { Name = "roar" }] }] });
        Log.Written += Keep;
        animator.Play("raor");
        animator.Play("roar");
        // The handler is removed before the asserts, so a failed one can't leave it attached to
        // the shared log.
        Log.Written -= Keep;
        Assert.Equal("roar", animator.GetState().Name);
        Assert.Equal("The animation state \"raor\" is missing in \"bear\".", Assert.Single(warnings));
    }

    /// <summary>
    /// Five frames bring the clip to about 0.5 turns. After switching the object off and on, the
    /// first round must start again near 0, and the second must keep its progress; 0.4 leaves room
    /// for rounding.
    /// </summary>
    [Fact]
    public void Reactivated_animators_restart_unless_they_keep_their_state()
    {
        var animator = Follow(new AnimatorController { Layers = [new() { States = [new() { Name = "A", Clip = Lift("Hip", 1) }] }] });
        foreach (bool keeps in (ReadOnlySpan<bool>)[false, true])
        {
            animator.KeepsState = keeps;
            Run(5);
            root.GameObject.SetActive(false);
            root.GameObject.SetActive(true);
            Assert.Equal(keeps, animator.GetState().Turns > 0.4f);
        }
    }

    [Fact]
    public void An_object_returns_to_its_rest_pose_when_its_animator_loses_the_controller()
    {
        var animator = Follow(new AnimatorController { Layers = [new() { States = [new() { Name = "A", Clip = Lift("Hip", 1) }] }] });
        Assert.Equal((true, 1), (animator.IsInitialized, hip.LocalPosition.Y));
        animator.Controller = null;
        Assert.Equal((false, 0), (animator.IsInitialized, hip.LocalPosition.Y));
    }

    /// <summary>
    /// Activation alone applies the pose, with no frame run, so the value set while inactive must
    /// already count: x = 1 selects the clip of height 2.
    /// </summary>
    [Fact]
    public void Parameters_can_be_set_before_the_object_is_active()
    {
        root.GameObject.SetActive(false);
        var animator = Follow(Mixed(["x"], (1, new(0)), (2, new(1))));
        animator.SetFloat("x", 1);
        root.GameObject.SetActive(true);
        Assert.Equal(2, hip.LocalPosition.Y);
    }

    /// <summary>
    /// Replacing the controller while inactive must drop the old layers at once; setting a
    /// parameter and playing a state that only the old one had must then do no harm.
    /// </summary>
    [Fact]
    public void An_inactive_animator_has_no_states_of_its_previous_controller()
    {
        var animator = Follow(Mixed(["x"], (1, new(0)), (2, new(1))));
        root.GameObject.SetActive(false);
        animator.Controller = new AnimatorController();
        animator.SetFloat("x", 1);
        animator.Play("Mix");
        Assert.Equal((0, null), (animator.LayerCount, animator.GetState().Name));
    }

    /// <summary>
    /// One diary serves both states, so its text also proves the order: A is left before B is
    /// entered, and both happen inside Play without a frame.
    /// </summary>
    [Fact]
    public void State_behaviours_are_called_on_entering_and_leaving_a_state()
    {
        var diary = new Diary();
        var animator = Follow(new AnimatorController { Layers = [new() { States = [new() { Name = "A", Behaviours = [diary] }, new() { Name = "B", Behaviours = [diary] }] }] });
        animator.Play("B");
        Assert.Equal("+A -A +B ", diary.Written);
    }

    /// <summary>
    /// Builds one state whose clips are mixed by the named parameters. Both x and y are declared
    /// even if by lists only x, so tests may set either.
    /// </summary>
    private static AnimatorController Mixed(List<string> by, params (float Height, Vector2 At)[] clips) => new()
    {
        Parameters = [new() { Name = "x" }, new() { Name = "y" }],
        Layers = [new() { States = [new() { Name = "Mix", By = by, Blend = [.. clips.Select(static clip => new BlendClip { Clip = Lift("Hip", clip.Height), At = clip.At })] }] }],
    };

    /// <summary>Creates a clip of one second that keeps one or two parts at constant heights.</summary>
    private static AnimationClip Lift(string part, float height, string? other = null, float otherHeight = 0) => other is null
        ? new AnimationClip(1, [new(part, ChannelKind.Position)], [new(0, height, 0, 0)])
        : new AnimationClip(1, [new(part, ChannelKind.Position), new(other, ChannelKind.Position)], [new(0, height, 0, 0), new(0, otherHeight, 0, 0)]);

    private static Transform Part(string name, Transform parent)
    {
        var part = new GameObject(name).Transform;
        part.SetParent(parent);
        return part;
    }

    private static void Run(int frames)
    {
        for (; frames > 0; frames--) GameLoop.RunFrame(Frame);
    }

    /// <summary>
    /// The component is added before it gets its controller, so on an active object the first state
    /// is entered and its pose applied before this returns.
    /// </summary>
    private Animator Follow(AnimatorController controller)
    {
        var animator = root.GameObject.AddComponent<Animator>();
        animator.Controller = controller;
        return animator;
    }

    private sealed class Ears : Behaviour
    {
        public string Heard = "";

        [CalledByClips] public void Begin() => Heard += "begin ";

        [CalledByClips] public void Step(ClipEvent call) => Heard += $"{call.Text}{call.Number} ";

        /// <summary>
        /// Lacks the CalledByClips attribute, so a clip event of this name must not reach it; if it
        /// did, "secret" would turn up in Heard.
        /// </summary>
        public void Secret() => Heard += "secret ";
    }

    private sealed class Diary : StateBehaviour
    {
        public string Written = "";

        protected internal override void OnEnter(Animator animator, in StateInfo state) => Written += $"+{state.Name} ";

        protected internal override void OnExit(Animator animator, in StateInfo state) => Written += $"-{state.Name} ";
    }
}
