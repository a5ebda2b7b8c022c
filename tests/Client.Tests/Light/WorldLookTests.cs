/*
 * Checks that WorldLook layers temporary overrides over the look of the scene and takes them away
 * again. SetScene changes the base, Override returns a handle whose disposal removes that layer,
 * and a duration above zero blends over the following frames. The tests cover fog, ambient light,
 * individual lights and a change of scene settings; the last two check shader globals and the
 * hero's shadow light. RenderSettings.Current is static and is replaced before each test.
 */
using CustomPipeline;
using Engine.Graphics;
using Engine.Rendering;
using KX;
using KX.Core;
using KX.Game;

namespace Client.Tests.Lights;

public sealed class WorldLookTests : IDisposable
{
    public WorldLookTests() => RenderSettings.Current = new RenderSettings();

    public void Dispose()
    {
        // This reference is static and would otherwise carry a destroyed transform into the next
        // test.
        HeroTransforms.Agent = null;
        Scenes.DestroyAll();
    }

    [Fact]
    public void Fog_and_ambient_light_are_overridden_separately_and_restored_to_the_current_scene_values()
    {
        WorldLook.SetScene(Fog(100), 0);
        var cave = WorldLook.Override(Fog(10), 1);
        GameLoop.RunFrame(0.1);
        // After a tenth of the transition the fog is strictly between 100 and 10; after 1.1
        // seconds it must be exactly 10.
        Assert.InRange(RenderSettings.Current.FogEnd, 11, 99);
        for (int i = 0; i < 10; i++) GameLoop.RunFrame(0.1);
        Assert.Equal(10, RenderSettings.Current.FogEnd);

        var dusk = new AmbientLook { sceneAmbientSky = Color.Red };
        var noon = RenderSettings.Current.AmbientSky;
        using var lantern = WorldLook.Override(new LookChange { Ambient = dusk }, 0);
        var smoke = WorldLook.Override(Fog(5), 0);
        WorldLook.SetScene(Fog(300), 0);
        // The cave's layer is below that of the smoke, so removing it must not show: the fog stays
        // at 5. The new scene value of 300 is hidden as well.
        cave.Dispose();
        Assert.Equal((5, Color.Red), (RenderSettings.Current.FogEnd, RenderSettings.Current.AmbientSky));

        smoke.Dispose();
        // Disposing a handle twice must have no further effect. The lantern relies on this too, as
        // it is disposed by hand and again at the end of its using scope.
        smoke.Dispose();
        // The fog returns to 300, the value set while it was covered, and not to the 100 that
        // applied when the override began.
        Assert.Equal((300, Color.Red), (RenderSettings.Current.FogEnd, RenderSettings.Current.AmbientSky));
        lantern.Dispose();
        Assert.Equal(noon, RenderSettings.Current.AmbientSky);
    }

    [Fact]
    public void At_a_scene_change_a_lighting_override_leaves_the_old_scene_and_applies_to_the_new_one()
    {
        var former = RenderSettings.Current;
        WorldLook.SetScene(Fog(100), 0);
        using (WorldLook.Override(Fog(10), 0))
        {
            // The settings object is replaced while the override is active. The next frame has to
            // give the old object its own 100 back and apply 10 to the new one, whose 700 returns
            // after the override ends.
            RenderSettings.Current = new RenderSettings { FogEnd = 700, FogMode = FogMode.Linear, Fog = true };
            GameLoop.RunFrame(0.1);
            Assert.Equal((100, 10), (former.FogEnd, RenderSettings.Current.FogEnd));
        }

        Assert.Equal(700, RenderSettings.Current.FogEnd);
    }

    /// <summary>A lighting volume overrides both lights, and an effect inside it the sun alone.</summary>
    [Fact]
    public void Overriding_the_sun_does_not_change_the_light_for_characters()
    {
        var (sun, lamp) = (new GameObject("sun").AddComponent<Light>(), new GameObject("lamp").AddComponent<Light>());
        lamp.Intensity = 2;
        var box = new LookChange { SunLight = sun, FigureLight = lamp, Sun = new SunLook { sceneLightIntensity = 1 }, Figures = new FigureLook { charactorLightIntensity = 3 } };
        // The inner override sets only the sun, so the lamp keeps the 3 of the outer one. Once
        // both are disposed, the lamp returns to the 2 it had before.
        using (WorldLook.Override(box, 0))
        using (WorldLook.Override(new SceneEffectData { needMainLight = true, mainLightIntensity = 0.5f }.Look, 0))
            Assert.Equal((0.5f, 3), (sun.Intensity, lamp.Intensity));
        Assert.Equal(2, lamp.Intensity);
    }

    [Fact]
    public void Lighting_overrides_change_and_restore_only_the_lights_that_they_name_even_after_a_scene_change()
    {
        // New lights have an intensity of 1, which is the value that each must return to.
        var (sun, cave, lamp) = (AddLight("sun"), AddLight("cave"), AddLight("lamp"));
        using (WorldLook.Override(new LookChange { FigureLight = lamp, Figures = new FigureLook { charactorLightIntensity = 3 } }, 0))
        {
            // Replacing the settings must not make the active override let go of the lamp, nor
            // make the next one affect the sun instead of the cave light.
            RenderSettings.Current = new RenderSettings();
            using (WorldLook.Override(new LookChange { SunLight = cave, Sun = new SunLook { sceneLightIntensity = 0.5f } }, 0))
                Assert.Equal((1, 0.5f, 3), (sun.Intensity, cave.Intensity, lamp.Intensity));
        }

        Assert.Equal((1, 1, 1), (sun.Intensity, cave.Intensity, lamp.Intensity));
    }

    /// <summary>The time of day starts a transition of the sun every second, also while the hero is in an area with another light.</summary>
    [Fact]
    public void Transitions_of_the_sun_and_overrides_of_other_lights_do_not_affect_each_other()
    {
        var (sun, cave, crypt) = (AddLight("sun"), AddLight("cave"), AddLight("crypt"));
        // This change names no light, so it has to go to the sun, while the overrides below name
        // theirs.
        WorldLook.SetScene(Sun(3), 1);
        var inCave = WorldLook.Override(Sun(0.5f) with { SunLight = cave }, 0);
        GameLoop.RunFrame(0.5);
        Assert.InRange(sun.Intensity, 1.1f, 2.9f);
        // A change without duration replaces the running transition: the sun is at 2 at once and
        // no longer heads for 3.
        WorldLook.SetScene(Sun(2), 0);
        Assert.Equal((2, 0.5f, 1), (sun.Intensity, cave.Intensity, crypt.Intensity));

        // The next area overrides its light before the first one releases its own.
        var inCrypt = WorldLook.Override(Sun(0.2f) with { SunLight = crypt }, 0);
        // Releasing the older override first must restore only the cave light to 1 and leave the
        // crypt at 0.2.
        inCave.Dispose();
        Assert.Equal((2, 1, 0.2f), (sun.Intensity, cave.Intensity, crypt.Intensity));
        inCrypt.Dispose();
        Assert.Equal((2, 1, 1), (sun.Intensity, cave.Intensity, crypt.Intensity));

        static LookChange Sun(float intensity) => new() { Sun = new SunLook { sceneLightIntensity = intensity } };
    }

    [Fact]
    public void Shader_globals_are_reset_when_the_component_that_set_them_is_removed_or_disabled()
    {
        var (first, second) = (AddWind(1), AddWind(2));
        Assert.Equal(2, ShaderGlobals.GetVector("_WindDirection").X);
        // The value falls back to that of the remaining component, and to 0 after the last one. No
        // frame runs in between, so the removal itself has to do this.
        EngineObject.DestroyNow(second);
        Assert.Equal(1, ShaderGlobals.GetVector("_WindDirection").X);
        EngineObject.DestroyNow(first);
        Assert.Equal(0, ShaderGlobals.GetVector("_WindDirection").X);

        var air = new GameObject("air").AddComponent<LightView>();
        air.darkworldScale = 0.3f;
        GameLoop.RunFrame(0.1);
        Assert.Equal(0.3f, ShaderGlobals.GetFloat("_DarkWorldScale"));
        // Here the neutral value is 1, not 0. Disabling has to restore it at once, and enabling
        // has to write 0.3 again without waiting for a frame.
        air.Enabled = false;
        Assert.Equal(1, ShaderGlobals.GetFloat("_DarkWorldScale"));
        air.Enabled = true;
        Assert.Equal(0.3f, ShaderGlobals.GetFloat("_DarkWorldScale"));
        EngineObject.DestroyNow(air);
        Assert.Equal(1, ShaderGlobals.GetFloat("_DarkWorldScale"));

        // Of two point lights, one is destroyed.
        var (lantern, torch) = (AddLamp(), AddLamp());
        // The light added last is destroyed, so the older one has to become the current light
        // again and the keyword must stay on. It goes off only with the second one.
        EngineObject.DestroyNow(torch);
        Assert.Equal((true, lantern), (ShaderGlobals.IsKeywordEnabled("POINT_LIGHT_ON"), PointLightEx.pointLight));
        EngineObject.DestroyNow(lantern);
        Assert.False(ShaderGlobals.IsKeywordEnabled("POINT_LIGHT_ON"));

        static PointLightEx AddLamp() => new GameObject("lamp", typeof(Light)).AddComponent<PointLightEx>();

        static GlobalWind AddWind(float power)
        {
            var wind = new GameObject("wind").AddComponent<GlobalWind>();
            wind.windPower = power;
            // The frame gives the component a chance to write its value with the new power.
            GameLoop.RunFrame(0.1);
            return wind;
        }
    }

    /// <summary>A brighter light that illuminates only the interface is ignored.</summary>
    [Fact]
    public void The_heros_shadow_has_the_direction_of_the_sunlight()
    {
        AddLight(new Vector3(50, 0, 0), 1);
        // Three times as bright as the first light and turned by 90 degrees, so the direction
        // checked below would clearly differ if this light were chosen.
        AddLight(new Vector3(10, 90, 0), 3).CullingMask = new LayerMask(KeywordIds.uiLayer);
        HeroTransforms.Agent = new GameObject("hero").Transform;
        var light = new GameObject("hero light", typeof(CharacterShadowCaster), typeof(HeroLight));
        GameLoop.RunFrame(0.1);
        // The expected direction is the forward axis turned by the angles of the first light; the
        // small distance allows for rounding.
        Assert.True(Vector3.Distance(Vector3.Transform(Vector3.UnitZ, Mathx.Euler(50, 0, 0)), light.Transform.Forward) < 0.01f);

        static Light AddLight(Vector3 angles, float intensity)
        {
            var light = new GameObject("light").AddComponent<Light>();
            light.Transform.EulerAngles = angles;
            light.Intensity = intensity;
            return light;
        }
    }

    private static Light AddLight(string name) => new GameObject(name).AddComponent<Light>();

    /// <summary>
    /// Only the end of the fog varies, so a test can recognise each fog by reading FogEnd.
    /// </summary>
    private static LookChange Fog(float end) => new() { Fog = FogSetting.Between(0, end, 1, Color.Grey) };
}
