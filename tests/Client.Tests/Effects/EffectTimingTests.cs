/*
 * Checks effect components by stepping GameLoop.RunFrame with fixed frame times, so the elapsed
 * time at each assertion is known exactly. The tests share one renderer, whose object carries the
 * components under test; xUnit builds the class anew for each test, and Dispose clears the scene
 * afterwards. Where a component acts on being enabled, the object is inactive while it is
 * configured, so its settings are in place before the first play. Several tests then play the
 * effect again to show that nothing carries over.
 */
using Engine.Graphics;
using Engine.Rendering;
using KX;
using KX.Game;
using KX.Tools;

namespace Client.Tests.Effects;

/// <summary>Delays, lifetimes and repetitions of effects.</summary>
public sealed class EffectTimingTests : IDisposable
{
    private readonly MeshRenderer renderer = new GameObject("effect").AddComponent<MeshRenderer>();

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void A_scrolling_texture_pauses_after_each_pass()
    {
        renderer.SharedMaterial = new Material(Shader.Find("Engine/Lit"));
        // With a ySpeed of 1 a pass takes 1 s, and a SpaceTime of 1 adds a pause of 1 s.
        var flow = renderer.GameObject.AddComponent<FlowTime>();
        (flow.xSpeed, flow.ySpeed, flow.xScale, flow.SpaceTime) = (0.5f, 1, 3, 1);
        var seen = new List<Vector4>();
        for (int i = 0; i < 40; i++)
        {
            GameLoop.RunFrame(0.1);
            seen.Add(renderer.SharedMaterial.GetVector("_FlowParams"));
        }

        // The 40 frames last 4 s, half of it pauses in which _FlowParams is zero. That gives about
        // 20 samples, with room for frames at the borders.
        Assert.InRange(seen.Count(static flow => flow == default), 18, 22);
        // X advances at xSpeed 0.5 while Y advances at 1, hence Y / 2; Z carries xScale.
        Assert.All(seen.Where(static flow => flow != default), static flow => Assert.Equal((flow.Y / 2, 3f), (flow.X, flow.Z)));
        Assert.InRange(seen.Max(static flow => flow.Y), 0.85f, 1);
    }

    [Fact]
    public void An_effect_is_hidden_during_its_delay_each_time_it_is_enabled()
    {
        renderer.GameObject.SetActive(false);
        renderer.GameObject.AddComponent<DelayPlay>().delayTime = 0.25f;
        for (int round = 0; round < 2; round++)
        {
            renderer.GameObject.SetActive(true);
            GameLoop.RunFrame(0.1);
            Assert.False(renderer.Enabled);
            // One frame leaves 0.1 s on the clock, within the delay of 0.25 s; three more make 0.4
            // s.
            for (int i = 0; i < 3; i++) GameLoop.RunFrame(0.1);
            Assert.True(renderer.Enabled);
            renderer.GameObject.SetActive(false);
        }
    }

    [Fact]
    public void An_animation_that_is_shorter_than_a_frame_reaches_its_end_value()
    {
        renderer.GameObject.SetActive(false);
        renderer.SharedMaterial = new Material(Shader.Find("Engine/Lit"));
        var way = renderer.GameObject.AddComponent<LightweightTRS>();
        (way.lifeTime, way.useTranslate, way.Translate_Y) = (0.1f, true, AnimationCurve.Linear(0, 0, 1, -3));
        renderer.GameObject.AddComponent<UVAnimation>().uvOffsetSpeed = new Vector2(2, 0);
        for (int round = 0; round < 2; round++)
        {
            renderer.GameObject.SetActive(true);
            // This frame is three times as long as the lifetime, so the curve has to be applied at
            // its end, -3. The texture moves at 2 per second: 2 * 0.3 = 0.6.
            GameLoop.RunFrame(0.3);
            Assert.Equal(-3, renderer.Transform.LocalPosition.Y);
            Assert.Equal(0.6f, renderer.Material!.MainTextureOffset.X, 0.01f);
            // These frames move the texture further, so the second round finds 0.6 only if
            // enabling starts the offset from zero.
            for (int i = 0; i < 3; i++) GameLoop.RunFrame(0.3);
            renderer.GameObject.SetActive(false);
        }
    }

    [Fact]
    public void Delay_and_lifetime_apply_each_time_an_effect_is_enabled()
    {
        var effect = new GameObject("effect");
        renderer.Transform.SetParent(effect.Transform);
        var spark = new GameObject("spark");
        spark.Transform.SetParent(renderer.Transform);
        effect.SetActive(false);
        var motion = renderer.GameObject.AddComponent<MotionTransform>();
        (motion.delayTime, motion.lifeTime, motion.moveSpeed) = (0.25f, 0.55f, Vector3.UnitX);
        // The second play ends while the part is hidden, the third while it is visible.
        foreach (int frames in (int[])[7, 1, 4, 7])
        {
            effect.SetActive(true);
            for (int i = 0; i < frames; i++)
            {
                // The check comes before frame i, at i * 0.1 s. Only 0.3, 0.4 and 0.5 lie between
                // the delay of 0.25 and the end at 0.55, so the lifetime includes the delay.
                Assert.Equal((i is 3 or 4 or 5, i is 3 or 4 or 5), (renderer.IsActiveAndEnabled, spark.ActiveInHierarchy));
                GameLoop.RunFrame(0.1);
            }

            effect.SetActive(false);
            Assert.Equal(0, renderer.Transform.LocalPosition.X);
        }
    }

    [Fact]
    public void Looping_animations_of_one_effect_stay_synchronous()
    {
        renderer.GameObject.SetActive(false);
        var size = renderer.GameObject.AddComponent<LightweightTRS>();
        (size.lifeTime, size.looping, size.useScale, size.Scale_X) = (0.5f, true, true, AnimationCurve.Linear(0, 0, 1, 1));
        var look = renderer.GameObject.AddComponent<LightweightParticleSystem>();
        (look.lifeTime, look.looping, look.meshRenderer, look.useDissolve, look.Dissolve) = (0.5f, true, renderer, true, AnimationCurve.Linear(0, 0, 1, 1));
        renderer.GameObject.SetActive(true);
        for (int i = 0; i < 1000; i++)
        {
            // 0.5 s is no multiple of 0.017 s, so loops end within a frame. The 17 s cover 34
            // loops, over which differently handled remainders would add up.
            GameLoop.RunFrame(0.017);
            Assert.Equal(renderer.Transform.LocalScale.X, renderer.BlockInPlace.GetFloat("_DissolveInt"), 0.001f);
        }
    }
}
