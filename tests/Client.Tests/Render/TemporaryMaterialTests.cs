/*
 * Checks the pool of material copies, the timed dissolve effects and the fading of models.
 * RenderManager rents out copies and advances the effects, while RenderView fades a model over
 * several frames of the game loop. The constructor prepares one manager and one model with a
 * shared skin, and Dispose destroys them.
 */
using Engine.Graphics;
using Engine.Rendering;
using KX.Game;
using KX.Manager;

namespace Client.Tests.Render;

/// <summary>Temporary materials of models, and how the original ones are restored.</summary>
public sealed class TemporaryMaterialTests : IDisposable
{
    private readonly RenderManager manager = new GameObject("manager").AddComponent<RenderManager>();
    private readonly MeshRenderer model = new GameObject("model").AddComponent<MeshRenderer>();
    private readonly Material skin = new(Shader.Find("Engine/Lit")) { Name = "skin" };

    public TemporaryMaterialTests()
    {
        manager.Init();
        model.SharedMaterial = skin;
    }

    public void Dispose() => Scenes.DestroyAll();

    [Fact]
    public void Pooled_copies_of_a_material_are_reset_when_they_are_rented_again()
    {
        var copy = manager.GetMaterial(skin);
        copy.Color = Color.Red;
        manager.ReleaseMaterial(copy);
        // The released copy comes back as the same object, but with the colour of the skin instead
        // of the red. While it is rented, the next request has to get another one.
        Assert.Same(copy, manager.GetMaterial(skin));
        Assert.Equal(skin.Color, copy.Color);
        Assert.NotSame(copy, manager.GetMaterial(skin));
    }

    [Fact]
    public void A_pooled_material_that_was_destroyed_is_not_rented_again()
    {
        var copy = manager.GetMaterial(skin);
        manager.ReleaseMaterial(copy);
        EngineObject.DestroyNow(copy);
        Assert.True(manager.GetMaterial(skin));
    }

    [Fact]
    public void A_dissolve_effect_continues_when_one_of_its_renderers_is_destroyed()
    {
        var gone = new GameObject("gone").AddComponent<MeshRenderer>();
        // The destroyed renderer comes first in the list, so the effect must get past it to reach
        // the model.
        manager.AddToDissolveList(new dissolveData(1, true, [gone, model], new Vector4(1, 0, 0, 1)));
        EngineObject.DestroyNow(gone);
        manager.Advance(0.25f);
        var block = new MaterialBlock();
        model.GetBlock(block);
        // After 0.25 of a duration of 1, the cutout has gone from 1 to 0.75.
        Assert.Equal(0.75f, block.GetFloat("_DissolveCutout"));
    }

    [Fact]
    public void The_end_callback_of_a_dissolve_effect_can_stop_the_other_effects()
    {
        List<Renderer>[] models = [[model], [model], [model]];
        int ends = 0;
        foreach (var renderers in models)
        {
            manager.AddToDissolveList(new dissolveData(1, true, renderers, default)
            {
                over = () =>
                {
                    // All three effects end in the same step. The first callback stops the others
                    // while the manager is still working through them, so one end is counted.
                    ends++;
                    Array.ForEach(models, manager.StopTimedEffects);
                },
            });
        }

        manager.Advance(1);
        manager.Advance(1);
        Assert.Equal(1, ends);
    }

    [Fact]
    public void An_object_that_fades_in_again_gets_its_original_material_settings_back()
    {
        skin.SetColor("_MainColor", new Color(0.2f, 0.4f, 0.6f));
        skin.RenderQueue = 2100;
        var view = model.GameObject.AddComponent<RenderView>();
        view.StartHide(true);
        Run(2);
        // After two frames, or 0.2 seconds, the model is partly transparent and drawn in the queue
        // for transparent objects.
        Assert.InRange(model.Material!.GetColor("_MainColor").A, 0.2f, 0.5f);
        Assert.Equal(3000, model.Material.RenderQueue);
        Run(6);
        // Hiding a model that is already hidden must not show it again.
        view.StartHide(true);
        Assert.False(model.Enabled);

        view.StartHide(false);
        Assert.True(model.Enabled);
        Run(8);
        // Eight frames later, colour, queue and blend factor must be those from before the fade,
        // not values picked up halfway.
        Assert.Equal((new Color(0.2f, 0.4f, 0.6f), 2100, 1f), (model.Material.GetColor("_MainColor"), model.Material.RenderQueue, model.Material.GetFloat("_SrcBlend")));
    }

    private static void Run(int frames)
    {
        for (int i = 0; i < frames; i++) GameLoop.RunFrame(0.1);
    }
}
