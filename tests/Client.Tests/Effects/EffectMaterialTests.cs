/*
 * Plays material fades and position animations in frames of 0.1 s and compares whole series of
 * rounded values, then checks sorting orders and whether tinted glows can be batched. The
 * constructor prepares one inactive object with a white material, to which each test adds its
 * component. Activating it starts the effect, Watch advances the frames and notes the values, and
 * deactivating must restore the start, which several tests prove with a second round.
 */
using Client.Tests.Architecture;
using Engine.Graphics;
using Engine.Rendering;
using Framework;
using KX.Game;

namespace Client.Tests.Effects;

/// <summary>Animated materials and positions of effects, and their sorting order.</summary>
public sealed class EffectMaterialTests : IDisposable
{
    private const float Frame = 0.1f;

    private readonly GameObject effect = new("effect");
    private readonly MeshRenderer renderer;

    public EffectMaterialTests()
    {
        effect.SetActive(false);
        renderer = effect.AddComponent<MeshRenderer>();
        renderer.SharedMaterial = new Material(Shader.Find("Engine/Lit")) { Color = Color.White };
    }

    public void Dispose() => Scenes.DestroyAll();

    /// <summary>Delay, duration and stages of a fade, and the expected alphas of ten frames, in tenths.</summary>
    public static TheoryData<float, float, MatAlphaOutData[], string> Fades => new()
    {
        { 0.25f, 0.5f, [], "10 10 9 7 5 3 1 0 0 0" },
        { 0, 0, [], "10 10 10 10 10 10 10 10 10 10" },
        { 9, 9, [Stage(0, 0.2f, 255, 0, isAlpha255: true), Stage(0, 0.5f, 0, 1)], "5 0 2 4 6 8 10 10 10 10" },
        { 9, 9, [Stage(0.25f, 0, 0.9f, 0.4f)], "10 10 4 4 4 4 4 4 4 4" },
    };

    /// <summary>
    /// With a delay of 0.25 and a duration of 0.5, the third frame is 0.05 s into the fade and
    /// gives 9 tenths. Without any duration nothing fades. Stages replace the two general times and
    /// follow one another: 255 to 0 in 0.2 s gives 5 and 0, then the next climbs by 2 per frame. A
    /// stage without duration jumps to its end value after its delay.
    /// </summary>
    [Theory]
    [MemberData(nameof(Fades))]
    public void A_material_fade_runs_through_its_stages_each_time_it_is_enabled(float wait, float length, MatAlphaOutData[] stages, string alphas)
    {
        var fade = effect.AddComponent<MatAlphaOut>();
        (fade.MatAlphaOutType, fade.fadeStartTime, fade.fadeOutTime, fade.matAlphaOutDatas) = (MatAlphaOutType.MeshRenderer, wait, length, [.. stages]);
        for (int time = 0; time < 2; time++)
        {
            effect.SetActive(true);
            Assert.Equal(alphas, Watch(10, () => renderer.SharedMaterial!.Color.A * 10));
            effect.SetActive(false);
        }
    }

    /// <param name="heights">The expected heights of twelve frames, in hundredths. A run takes nearly four frames.</param>
    [Theory]
    [InlineData(0, 0, false, "27 54 81 100 100 100 100 100 100 100 100 100")]
    [InlineData(0.25f, 0, false, "0 0 14 41 68 95 100 100 100 100 100 100")]
    [InlineData(0, 0.2f, true, "27 54 81 81 81 81 135 162 189 189 189 189")]
    public void A_position_animation_starts_after_its_delay_stops_after_its_lifetime_and_continues_after_its_interval_if_it_loops(float delay, float interval, bool loops, string heights)
    {
        var player = effect.AddComponent<CustomPlayTransform>();
        (player.m_Delay, player.m_LifeTime, player.m_Interval, player.m_Looping, player.isOpenPosition) = (delay, 0.37f, interval, loops, true);
        // The curve returns its own time, so a height is the age divided by the lifetime: 0.1 /
        // 0.37 is 0.27. It reaches beyond 1 because a loop continues from there: after the pause
        // at 81 the next height is 135, not 27.
        player.valuesPositionY = AnimationCurve.Linear(0, 0, 10, 10);
        effect.SetActive(true);
        Assert.Equal(heights, Watch(12, () => effect.Transform.LocalPosition.Y * 100));
        effect.SetActive(false);
        // Disabling puts the object back at its starting height.
        Assert.Equal(0, effect.Transform.LocalPosition.Y);
    }

    [Fact]
    public void A_sorting_order_offset_applies_only_while_its_component_is_enabled()
    {
        renderer.SortingOrder = 2;
        var all = effect.AddComponent<RendererSortingOrder>();
        all.m_ChangeSortingOrder = 5;
        var alone = effect.AddComponent<NewRendererSortingingOrder>();
        (alone.isSingleRender, alone.m_ChangeSortingOrder, alone.Enabled) = (false, 30, false);
        for (int time = 0; time < 2; time++)
        {
            effect.SetActive(true);
            GameLoop.RunFrame(Frame);
            Assert.Equal(7, renderer.SortingOrder);
            all.Enabled = false;
            alone.Enabled = true;
            // Enabling applies the offset at once, without a frame: 2 + 30. A later change of the
            // offset needs a frame, and counts from the original 2 again, giving 42.
            Assert.Equal(32, renderer.SortingOrder);
            alone.m_ChangeSortingOrder = 40;
            GameLoop.RunFrame(Frame);
            Assert.Equal(42, renderer.SortingOrder);
            (alone.Enabled, alone.m_ChangeSortingOrder, all.Enabled) = (false, 30, true);
            effect.SetActive(false);
            Assert.Equal(2, renderer.SortingOrder);
        }
    }

    /// <summary>
    /// An index of 20003 is an offset of 3, added to the panel's 5. The 100 is taken as it is.
    /// </summary>
    [Theory]
    [InlineData(20003, 8)]
    [InlineData(100, 100)]
    public void The_sorting_order_of_an_effect_is_absolute_or_an_offset_from_that_of_its_panel(int ofTemplate, int order)
    {
        var sorted = effect.AddComponent<LunethSortingObject>();
        sorted.sortIndex = ofTemplate;
        effect.SetActive(true);
        // Earlier calls on the template must not add up or pass to the copy: the copy gets 3 + 5
        // and nothing of the 1 and 2.
        sorted.SetSortingOrder(1);
        sorted.SetSortingOrder(2);
        var copy = GameObject.Instantiate(effect);
        copy.GetComponent<LunethSortingObject>()!.SetSortingOrder(5);
        Assert.Equal(order, copy.GetComponent<Renderer>()!.SortingOrder);
    }

    [Fact]
    public void Glow_effects_with_different_colours_can_be_batched()
    {
        string shader = File.ReadAllText(Path.Combine(ArchitectureTests.Root(), "game/shaders/SRP/Effect/Glow.shader"));
        renderer.SharedMaterial = new Material(Shader.Parse("SRP/Effect/Glow", shader, static _ => null));
        var light = effect.AddComponent<LightweightParticleSystem>();
        (light.meshRenderer, light.useTintColorNode, light.useMainTex_Offset) = (renderer, true, true);
        effect.SetActive(true);
        // Colours in a property block break no batch only if the shader takes every property in
        // that block per instance.
        Assert.True(renderer.BlockOf(0) is { } block && block.Has("_TintColor") && renderer.SharedMaterial.Shader.Layout.AreAllInstanced(block));
    }

    private static MatAlphaOutData Stage(float wait, float length, float from, float to, bool isAlpha255 = false) =>
        new() { fadeStartTime = wait, fadeOutTime = length, startAlpha = from, endAlpha = to, isAlpha255 = isAlpha255 };

    /// <summary>
    /// A frame runs before each reading, so the first value is that after 0.1 s. The cast to int
    /// also keeps a rounded negative zero from being written as "-0".
    /// </summary>
    private static string Watch(int frames, Func<float> value) => string.Join(' ', Enumerable.Range(0, frames).Select(_ =>
    {
        GameLoop.RunFrame(Frame);
        return (int)MathF.Round(value());
    }));
}
