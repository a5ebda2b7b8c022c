/*
 * Checks how shader effects swap a renderer's materials and give them back. The constructor
 * registers one renderer with a shared material, and the tests start effects on its view, run
 * frames where time matters, and compare the renderer's current material with the shared one. The
 * last test uses views of its own to check the render queue of a material that several NPCs share.
 */
using Engine.Graphics;
using Engine.Rendering;
using KX.Game;

namespace Client.Tests.Characters;

public sealed class ShaderViewTests : IDisposable
{
    private readonly Material stone = new(Shader.Find("Engine/Lit")) { Name = "stone" };
    private readonly MeshRenderer renderer = new GameObject("statue").AddComponent<MeshRenderer>();
    private readonly ShaderView view;

    public ShaderViewTests()
    {
        renderer.SharedMaterial = stone;
        view = renderer.GameObject.AddComponent<ShaderView>();
        view.InitShaderView(17);
        view.RegisterRenderer(renderer);
    }

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void Material_copies_are_used_only_during_a_shader_effect()
    {
        view.PlayHighLight(0.5f, 0.1f, Color.Red);
        // The keyword must be on the renderer's material but not on the shared one, which proves
        // that the effect works on a copy.
        Assert.Equal((true, false), (renderer.SharedMaterial!.IsKeywordEnabled("_RIMEFFECT_ON"), stone.IsKeywordEnabled("_RIMEFFECT_ON")));
        Run(0.2);
        Assert.Same(stone, renderer.SharedMaterial);

        // No frame runs between the two calls, so switching off must restore the material
        // immediately.
        view.EnableXRay(true);
        view.EnableXRay(false);
        Assert.Same(stone, renderer.SharedMaterial);
    }

    [Fact]
    public void A_renderer_that_owns_its_material_copies_keeps_them_when_an_effect_ends()
    {
        // For a renderer marked this way, clearing must switch the effect off on the copy instead
        // of putting the shared material back.
        view.MarkRendererMaterialsHandled(renderer);
        view.PlayGlow(1, Color.Red);
        view.ClearShaderView();
        Assert.True(renderer.SharedMaterial);
        Assert.NotSame(stone, renderer.SharedMaterial);
        Assert.False(renderer.SharedMaterial!.IsKeywordEnabled("_RIMEFFECT_ON"));
    }

    /// <summary>
    /// The first check comes after 1 second, halfway through a duration of 2, and the second after
    /// 2.1, just past its end. A duration of 0 is complete at the first check already.
    /// </summary>
    [Theory]
    [InlineData(2, false, 0.5f, 1, true)]
    [InlineData(2, true, 0.5f, 0, false)]
    [InlineData(0, false, 1, 1, true)]
    public void A_dissolve_progresses_over_its_duration_and_can_be_reverted(float duration, bool reverts, float halfway, float end, bool staysGone)
    {
        view.PlayDissolve(DissolveMode.BurnEffect, duration, reverts);
        Run(1);
        Assert.Equal(halfway, view.GetDissolveParam().X, 1e-3f);
        Run(1.1);
        if (staysGone) Assert.InRange(view.GetDissolveParam().X, end, end + 0.1f);
        Assert.Equal(staysGone, renderer.SharedMaterial != stone);
    }

    /// <summary>NPCs that are rendered before the terrain would not cover the outline of a hero behind them.</summary>
    [Fact]
    public void A_material_shared_by_NPCs_is_rendered_after_the_terrain_until_the_last_NPC_is_removed()
    {
        CommonShaderView[] folk = [Dress("smith"), Dress("baker")];
        int after = stone.RenderQueue;
        folk[0].ClearShaderView();
        // One NPC still uses the material, so the queue must not change until the second is
        // cleared.
        Assert.Equal(after, stone.RenderQueue);
        folk[1].ClearShaderView();
        Assert.True(stone.RenderQueue < after);

        CommonShaderView Dress(string name)
        {
            var body = new GameObject(name).AddComponent<MeshRenderer>();
            body.SharedMaterial = stone;
            var looks = body.GameObject.AddComponent<CommonShaderView>();
            looks.RegisterRenderer(body);
            return looks;
        }
    }

    private static void Run(double seconds)
    {
        // The small margin prevents an extra frame from rounding: ten steps of 0.1 add up to
        // slightly less than 1, which would otherwise start an eleventh.
        for (double passed = 0; passed < seconds - 1e-6; passed += 0.1) GameLoop.RunFrame(0.1);
    }
}
