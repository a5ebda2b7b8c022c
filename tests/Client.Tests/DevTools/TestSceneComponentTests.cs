/*
 * Runs the components of the test scenes in a small scene of their own, frame by frame, and checks
 * what they leave behind: positions, active objects, an image file or animation speeds. Most tests
 * switch the shared object off while they add and fill a component, then switch it on, so that the
 * component is enabled with its fields set. The map cell tests need no scene and call the
 * converter directly.
 */
using Engine.Animation;
using Engine.Input;
using Engine.Physics;
using Engine.Rendering;
using KX.DevTools;

namespace Client.Tests.DevTools;

public sealed class TestSceneComponentTests : IDisposable
{
    private readonly TestWindow window = new();
    private readonly GameObject thing = new("thing");

    public void Dispose()
    {
        // Pressed keys are static state and would still be down in the next test.
        InputFeed.Reset();
        Scenes.DestroyAll();
        window.Dispose();
    }

    /// <summary>
    /// Marks may combine into one type, as 4 and 1 give 2. The pair 2 and 4 has no server type, so
    /// the result is false and the number stays 0.
    /// </summary>
    [Theory]
    [InlineData(0, true, 0)]
    [InlineData(4 | 1, true, 2)]
    [InlineData(8 | 16 | 64, true, 32)]
    [InlineData(2 | 4, false, 0)]
    public void Map_cell_flags_are_converted_to_the_server_cell_type(int marks, bool isKnown, int number)
    {
        Assert.Equal(isKnown, ServerTypeConverter.Convert2ServerType(marks, out int found));
        Assert.Equal(number, found);
    }

    /// <summary>
    /// The same pair that has no server type can still be named. A tab follows each name, also the
    /// last.
    /// </summary>
    [Fact]
    public void Map_cell_flags_are_listed_by_name() => Assert.Equal("空\t阻挡\t", ServerTypeConverter.GetServerCombineNames(2 | 4));

    [Fact]
    public void Thrown_effect_bounces_off_the_ground_and_then_explodes()
    {
        new GameObject("ground").AddComponent<BoxCollider>().Size = new Vector3(100, 0.1f, 100);
        thing.Transform.Position = new Vector3(0, 2, 0);
        thing.SetActive(false);
        var thrown = thing.AddComponent<WendiniCtrl_Test>();
        (thrown.effect, thrown.bomb) = (new GameObject("stone"), new GameObject("blast"));
        thrown.effect.Transform.SetParent(thing.Transform, keepWorldPlacement: false);
        thing.SetActive(true);
        float lowest = 2, risen = 0;
        // 110 frames of 0.02 s give the throw 2.2 s to fall, bounce and explode.
        for (int i = 0; i < 110; i++)
        {
            GameLoop.RunFrame(0.02);
            float height = thrown.effect.Transform.Position.Y;
            lowest = MathF.Min(lowest, height);
            // While the stone falls, height equals lowest and the difference is 0. It grows only
            // once the stone climbs again, so it measures the bounce.
            risen = MathF.Max(risen, height - lowest);
        }

        // The fall starts at 2. Above 0 means that the stone didn't pass through the ground, below
        // 0.5 that it came close to it.
        Assert.True(lowest is > 0 and < 0.5f && risen > 0.3f, $"{lowest} {risen}");
        Assert.Equal((false, true), (thrown.effect.ActiveSelf, thrown.bomb.ActiveSelf));
        Assert.Equal(thrown.effect.Transform.Position, thrown.bomb.Transform.Position);
        Assert.True(thrown.bomb.Transform.Position.Z > 2);
    }

    [Fact]
    public void Weapon_copies_appear_each_time_their_test_effect_is_enabled()
    {
        var point = new GameObject("point");
        point.Transform.SetParent(thing.Transform);
        thing.SetActive(false);
        thing.AddComponent<PilihuixuanzhanCtrl_Test>().weapon = new GameObject("sword");
        // The second round shows that the effect starts afresh after it was switched off.
        for (int time = 0; time < 2; time++)
        {
            thing.SetActive(true);
            GameLoop.RunFrame(0.02);
            Assert.True(point.ActiveSelf);
            GameLoop.RunFrame(0.02);
            thing.SetActive(false);
        }
    }

    [Fact]
    public void Test_scene_keys_save_the_map_image_and_invoke_the_test_callback()
    {
        var map = thing.AddComponent<mapEditor>();
        map.cropCamera = new GameObject("eye").AddComponent<Camera>();
        map.cropCamera.Transform.SetPositionAndRotation(new Vector3(0, 10, 0), Engine.Maths.Mathx.Euler(90, 0, 0));
        int runs = 0;
        thing.AddComponent<ExportInfoToPerfab>().test = () => runs++;
        GameLoop.RunFrame(0.02);
        // The folder may already hold images from elsewhere, so only a file that is new after the
        // key presses counts. It is deleted at the end, as Dispose doesn't clear this folder.
        string[] before = Directory.GetFiles(DebugPanel.debugDir, "Map_*.png");
        InputFeed.Press(Key.Space);
        InputFeed.Press(Key.S);
        GameLoop.RunFrame(0.02);
        string kept = Assert.Single(Directory.GetFiles(DebugPanel.debugDir, "Map_*.png").Except(before));
        Assert.Equal(1, runs);
        File.Delete(kept);
    }

    [Fact]
    public void Animations_play_at_the_speed_of_the_test_component_unless_they_have_their_own()
    {
        var fast = thing.AddComponent<ClipPlayer>();
        var slow = new GameObject("slow").AddComponent<ClipPlayer>();
        slow.Transform.SetParent(thing.Transform);
        (fast.DefaultClip, slow.DefaultClip) = (new AnimationClip(1, [], []) { Name = "turn" }, new AnimationClip(1, [], []) { Name = "turn" });
        thing.SetActive(false);
        var speeds = thing.AddComponent<AnimationSpeedTest>();
        (speeds.speed, speeds.animationConfigs) = (3, [new AnimationConfig { animation = slow, speed = 0.5f }]);
        thing.SetActive(true);
        // The first player has no entry in animationConfigs and takes the common speed 3, while
        // the listed one keeps its 0.5. States are found by clip name, which is why both clips are
        // named.
        Assert.Equal((3, 0.5f), (fast.GetState("turn")!.Speed, slow.GetState("turn")!.Speed));
    }
}
