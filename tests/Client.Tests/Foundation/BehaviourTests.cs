/*
 * Checks small scene helpers: fading, lightmap registration, disposal with an object, waiting for
 * a condition, and effect speed. Each test builds its objects by hand and then triggers the
 * behaviour by running frames, by switching objects on and off, or by destroying them. The
 * lightmap list and the facade are static and outlive a test, so Dispose resets them.
 */
using Engine.Graphics;
using Engine.Rendering;
using HolvenScene;
using KX;
using KX.Core;
using KX.Manager;
using KX.Utility;

namespace Client.Tests.Foundation;

public sealed class BehaviourTests : IDisposable
{
    /// <summary>
    /// Declares _TintColor, the property whose alpha the fade test reads. The vertex and fragment
    /// blocks stay empty because nothing is drawn.
    /// </summary>
    private const string TintedShader = """
        properties
        {
            color _TintColor
        }

        pass "UniversalForward"
        {
            vertex
            {
            }

            fragment
            {
            }
        }
        """;

    /// <summary>
    /// The scene objects go before the facade ends, so that none of them outlives it.
    /// </summary>
    public void Dispose()
    {
        LightMap.All = [];
        Scenes.DestroyAll();
        Facade.End();
    }

    [Fact]
    public void A_fade_changes_the_alpha_of_the_tint_colour_and_then_calls_back()
    {
        var effect = new GameObject("effect");
        var renderer = effect.AddComponent<MeshRenderer>();
        renderer.SharedMaterial = new Material(Shader.Parse("Tests/Tinted", TintedShader, static _ => null));
        renderer.Material!.SetColor("_TintColor", new Color(1, 0, 0, 0.5f));
        int calls = 0;

        var fade = effect.AddComponent<EffectFade>();
        fade.Play(1, 0, 0.1f, () => calls++);
        GameLoop.RunFrame(0.05);
        // The fade scales the alpha the material started with. Halfway from 1 to 0 the factor is
        // 0.5, and 0.5 * 0.5 = 0.25.
        Assert.Equal(0.25f, renderer.Material.GetColor("_TintColor").A, 0.01f);
        // This frame overshoots the end, 0.15 of 0.1 seconds, and the alpha stops at 0 rather than
        // going below.
        GameLoop.RunFrame(0.1);
        Assert.Equal((0, 1), (renderer.Material.GetColor("_TintColor").A, calls));
        // With a duration of zero, Play calls back before it returns, without waiting for a frame.
        fade.Play(0, 1, 0, () => calls++);
        Assert.Equal(2, calls);
    }

    [Fact]
    public void Lightmaps_of_a_prefab_are_registered_once_for_all_its_instances()
    {
        LightMap.All = [new(), new(), new()];
        var piece = new GameObject("piece");
        // The object is inactive while the script gets its data, so nothing is registered until it
        // is switched on with both arrays filled.
        piece.SetActive(false);
        var renderer = piece.AddComponent<MeshRenderer>();
        var script = piece.AddComponent<LightMapScript>();
        script.J_Lightmap = [new() { lightmapFar = new Texture2D(1, 1) }, new() { lightmapFar = new Texture2D(1, 1) }];
        script.J_renderer = [new() { renderer = renderer, lightmapIndex = 1, lightmapOffsetScale = Vector4.One }];
        for (int i = 0; i < 2; i++)
        {
            piece.SetActive(true);
            // The two maps go behind the three existing ones, giving 5, and the renderer's own
            // index 1 becomes 3 + 1 = 4. The second activation must not add them again.
            Assert.Equal((5, 4, Vector4.One), (LightMap.All.Length, renderer.LightMapIndex, renderer.LightMapPlacement));
            piece.SetActive(false);
        }

        // The loop left the piece inactive, so the copy starts inactive too and registers only
        // when it is switched on.
        GameObject.Instantiate(piece).SetActive(true);
        Assert.Equal(5, LightMap.All.Length);
    }

    [Fact]
    public void Disposables_of_a_destroyed_object_are_disposed_in_the_order_they_were_added()
    {
        var log = new List<string>();
        var owner = new GameObject("owner");
        DisposeOnDestroy.Add(owner, new Handle(() => log.Add("first")));
        DisposeOnDestroy.Add(owner, new Handle(() => log.Add("second")));
        // Without an owner there is no destruction to wait for: the call is accepted, and the
        // handle is not disposed here.
        DisposeOnDestroy.Add(null, new Handle(() => log.Add("nobody's")));
        EngineObject.DestroyNow(owner);
        Assert.Equal(["first", "second"], log);
    }

    [Fact]
    public void A_wait_runs_its_action_once_when_its_condition_is_met()
    {
        _ = new GameObject(StartUp.gameMgrName);
        AppFacade.instance.AddManager(typeof(AsyncRequestManager));
        bool ready = false;
        int calls = 0;
        var wait = new CustomWaitUntil(() => ready);
        wait.AddAction(() => calls++);
        wait.Start();
        GameLoop.RunFrame(0.01);
        Assert.Equal(0, calls);
        ready = true;
        GameLoop.RunFrame(0.01);
        // The condition still holds in this second frame, so a wait that was not removed after
        // running would count twice.
        GameLoop.RunFrame(0.01);
        Assert.Equal(1, calls);
    }

    [Fact]
    public void The_speed_of_an_effect_replaces_that_of_each_playback_in_it_until_the_effect_is_disabled()
    {
        var effect = new GameObject("effect");
        var part = new GameObject("part");
        part.Transform.SetParent(effect.Transform);
        // The part is inactive, so the effect has to find playbacks in inactive children as well.
        part.SetActive(false);
        var player = part.AddComponent<Player>();
        player.Speed = 0.5f;
        // The value replaces the old speed instead of multiplying it, which would give 1.25. The
        // player has its own speed before the component is added, and that is what comes back on
        // disabling.
        effect.AddComponent<EffectVariableSpeed>().speed = 2.5f;
        Assert.Equal(2.5f, player.Speed);
        effect.SetActive(false);
        Assert.Equal(0.5f, player.Speed);
    }

    private sealed class Player : Behaviour, IPlayback
    {
        public float Speed { get; set; } = 1;
    }

    /// <summary>
    /// Runs the given action on each call of Dispose, so a double disposal would show up in the
    /// log.
    /// </summary>
    private sealed class Handle(Action disposed) : IDisposable
    {
        public void Dispose() => disposed();
    }
}
